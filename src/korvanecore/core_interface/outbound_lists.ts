import { create, type DescMessage, fromBinary, type Message, mergeFromBinary } from "@bufbuild/protobuf";
import type { GenMessage } from "@bufbuild/protobuf/codegenv2";
import { type BinaryReader, WireType } from "@bufbuild/protobuf/wire";
import { type Empty, EmptySchema } from "@bufbuild/protobuf/wkt";
import type { StreamResponse, Transport } from "@connectrpc/connect";
import { createTransport } from "@connectrpc/connect/protocol-grpc";
import {
  type OutboundGroupList,
  OutboundGroupListSchema,
  OutboundGroupSchema,
  type OutboundInfo,
  OutboundInfoSchema,
} from "../generated/kcore/outbounds_pb.ts";
import { Inflow } from "./inflow.ts";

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
  let known: ReadonlyMap<string, OutboundInfo> = new Map();
  while (await inflow.hasMore()) {
    const read = new Map<string, OutboundInfo>();
    const readInfo = async (size: number) => {
      const bytes = await inflow.take(size);
      const key = latin1.decode(bytes);
      const info = read.get(key) ?? known.get(key) ?? fromBinary(OutboundInfoSchema, bytes, lean);
      read.set(key, info);
      return info;
    };
    const readGroup = (size: number) => readMessage(inflow, size, OutboundGroupSchema, readInfo);
    yield await readMessage(inflow, await inflow.read(sizeOfMessage), OutboundGroupListSchema, readGroup);
    known = read;
  }
}

/** Fields that a newer core adds would be kept as they lie in the bytes, which don't last. */
const lean = { readUnknownFields: false };

/** A text with a character for each byte. */
const latin1 = new TextDecoder("latin1");

/** The message follows a byte of flags and its size. */
function sizeOfMessage(reader: BinaryReader) {
  reader.skip(WireType.Varint);
  const { buffer, byteOffset } = reader.skip(WireType.Bit32);
  return new DataView(buffer, byteOffset).getUint32(0);
}

/** Reads a message, but for its items, which are left to `readItem`. */
async function readMessage<Item, M extends Message & { items: Item[] }>(
  inflow: Inflow,
  size: number,
  schema: GenMessage<M>,
  readItem: (size: number) => Promise<Item>,
) {
  const message = create(schema);
  const items = schema.fields.find(({ localName }) => localName === "items");
  const end = inflow.position + size;
  while (inflow.position < end) {
    const itemSize = await inflow.read((reader, bytes) => {
      const [field, wireType] = reader.tag();
      if (field === items?.number) return reader.uint32();
      reader.skip(wireType, field);
      mergeFromBinary(schema, message, bytes.subarray(0, reader.pos), lean);
    });
    if (itemSize !== undefined) message.items.push(await readItem(itemSize));
  }
  return message;
}
