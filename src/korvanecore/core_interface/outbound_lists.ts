import { create, type DescMessage, type MessageShape, mergeFromBinary } from "@bufbuild/protobuf";
import { type BinaryReader, WireType } from "@bufbuild/protobuf/wire";
import { type Empty, EmptySchema } from "@bufbuild/protobuf/wkt";
import type { StreamResponse, Transport } from "@connectrpc/connect";
import { createTransport } from "@connectrpc/connect/protocol-grpc";
import {
  type OutboundGroupList,
  OutboundGroupListSchema,
  OutboundGroupSchema,
} from "../generated/kcore/outbounds_pb.ts";
import { Inflow } from "./inflow.ts";
import { KnownOutbounds } from "./known_outbounds.ts";

type Options = Parameters<typeof createTransport>[0];

/**
 * The core sends all outbounds anew with every change, thousands of them in each of several groups. So that the page
 * can answer the user meanwhile, they are read piece by piece as they arrive, and those that come again as they were
 * stay the same objects.
 */
export function createListTransport(options: Options): Transport {
  const transport = createTransport(options);
  return {
    unary: transport.unary,
    async stream<I extends DescMessage, O extends DescMessage>(...args: Parameters<typeof transport.stream<I, O>>) {
      const [method, ...call] = args;
      if (method.output.typeName !== OutboundGroupListSchema.typeName) return transport.stream(...args);
      const lists: OutboundGroupList[] = [];
      const emptied = createTransport({
        ...options,
        async httpClient(request) {
          const response = await options.httpClient(request);
          return { ...response, body: takeLists(response.body, lists) };
        },
      });
      const response = await emptied.stream({ ...method, output: EmptySchema }, ...call);
      return { ...response, method, message: putBack(response.message, lists) } as unknown as StreamResponse<I, O>;
    },
  };
}

/** Leaves an empty message in the place of each list. */
async function* takeLists(body: AsyncIterable<Uint8Array>, lists: OutboundGroupList[]) {
  for await (const list of readLists(new Inflow(body))) {
    lists.push(list);
    yield new Uint8Array(5);
  }
}

async function* putBack(messages: AsyncIterable<Empty>, lists: OutboundGroupList[]) {
  for await (const _ of messages) yield lists.shift();
}

async function* readLists(inflow: Inflow): AsyncGenerator<OutboundGroupList> {
  const outbounds = new KnownOutbounds();
  while (await inflow.hasMore()) {
    yield await readList(inflow, await inflow.read(sizeOfMessage), outbounds);
    outbounds.endList();
  }
}

/** The message follows a byte of flags and its size. */
function sizeOfMessage(reader: BinaryReader) {
  reader.skip(WireType.Varint);
  const { buffer, byteOffset } = reader.skip(WireType.Bit32);
  return new DataView(buffer, byteOffset).getUint32(0);
}

async function readList(inflow: Inflow, size: number, outbounds: KnownOutbounds) {
  const list = create(OutboundGroupListSchema);
  const end = inflow.position + size;
  while (inflow.position < end) {
    const groupSize = await inflow.read((reader, bytes) =>
      isAtItem(OutboundGroupListSchema, list, reader, bytes) ? reader.uint32() : undefined,
    );
    if (groupSize !== undefined) list.items.push(await readGroup(inflow, groupSize, outbounds));
  }
  return list;
}

async function readGroup(inflow: Inflow, size: number, outbounds: KnownOutbounds) {
  const group = create(OutboundGroupSchema);
  await inflow.readEach(size, (reader, bytes) => {
    if (isAtItem(OutboundGroupSchema, group, reader, bytes)) group.items.push(outbounds.read(reader.bytes()));
  });
  return group;
}

/** Begins to read a field: an item is left to the caller, anything else is read into the message. */
function isAtItem<Schema extends typeof OutboundGroupListSchema | typeof OutboundGroupSchema>(
  schema: Schema,
  message: MessageShape<Schema>,
  reader: BinaryReader,
  bytes: Uint8Array,
) {
  const start = reader.pos;
  const [field, wireType] = reader.tag();
  if (field === schema.field.items.number) return true;
  reader.skip(wireType, field);
  mergeFromBinary(schema, message, bytes.slice(start, reader.pos));
  return false;
}
