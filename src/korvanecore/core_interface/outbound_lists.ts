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
import { ByteReader } from "./byte_reader.ts";
import { KnownOutbounds } from "./known_outbounds.ts";

type Options = Parameters<typeof createTransport>[0];

/**
 * Creates a transport that decodes outbound lists incrementally. With every change the core sends all outbounds again,
 * thousands in each of several groups. Decoding them chunk by chunk keeps the page responsive, and an unchanged
 * outbound stays the same object.
 */
export function createListTransport(options: Options): Transport {
  const transport = createTransport(options);
  return {
    unary: transport.unary,
    async stream<I extends DescMessage, O extends DescMessage>(...args: Parameters<typeof transport.stream<I, O>>) {
      const [method, ...call] = args;
      if (method.output.typeName !== OutboundGroupListSchema.typeName) return transport.stream(...args);
      const lists: OutboundGroupList[] = [];
      const placeholderTransport = createTransport({
        ...options,
        async httpClient(request) {
          const response = await options.httpClient(request);
          return { ...response, body: extractLists(response.body, lists) };
        },
      });
      const response = await placeholderTransport.stream({ ...method, output: EmptySchema }, ...call);
      return { ...response, method, message: restoreLists(response.message, lists) } as unknown as StreamResponse<I, O>;
    },
  };
}

/** Decodes each list into `lists`, and hands the gRPC library an empty message in its place. */
async function* extractLists(body: AsyncIterable<Uint8Array>, lists: OutboundGroupList[]) {
  for await (const list of readLists(new ByteReader(body))) {
    lists.push(list);
    yield new Uint8Array(5);
  }
}

async function* restoreLists(messages: AsyncIterable<Empty>, lists: OutboundGroupList[]) {
  for await (const _ of messages) yield lists.shift();
}

async function* readLists(input: ByteReader): AsyncGenerator<OutboundGroupList> {
  const outbounds = new KnownOutbounds();
  while (await input.hasMore()) {
    yield await readList(input, await input.read(sizeOfMessage), outbounds);
    outbounds.endList();
  }
}

/** Reads the header of a gRPC message, a byte of flags and four bytes of size, and returns the size. */
function sizeOfMessage(reader: BinaryReader) {
  reader.skip(WireType.Varint);
  const { buffer, byteOffset } = reader.skip(WireType.Bit32);
  return new DataView(buffer, byteOffset).getUint32(0);
}

async function readList(input: ByteReader, size: number, outbounds: KnownOutbounds) {
  const list = create(OutboundGroupListSchema);
  const end = input.position + size;
  while (input.position < end) {
    const groupSize = await input.read((reader, bytes) =>
      isAtItem(OutboundGroupListSchema, list, reader, bytes) ? reader.uint32() : undefined,
    );
    if (groupSize !== undefined) list.items.push(await readGroup(input, groupSize, outbounds));
  }
  return list;
}

async function readGroup(input: ByteReader, size: number, outbounds: KnownOutbounds) {
  const group = create(OutboundGroupSchema);
  await input.readEach(size, (reader, bytes) => {
    if (isAtItem(OutboundGroupSchema, group, reader, bytes)) group.items.push(outbounds.read(reader.bytes()));
  });
  return group;
}

/** Reads a field's tag and returns true for an item, which the caller reads. Other fields are merged into `message`. */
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
