/*
 * Sends encoded lists through a real gRPC client with a faked HTTP client, and compares what
 * arrives with what was sent. The body is cut at fixed sizes regardless of message borders.
 */
import { create, toBinary } from "@bufbuild/protobuf";
import { createClient } from "@connectrpc/connect";
import { encodeEnvelope } from "@connectrpc/connect/protocol";
import { expect, test } from "vitest";
import { Core } from "../generated/kcore/core_pb.ts";
import { type OutboundGroupList, OutboundGroupListSchema } from "../generated/kcore/outbounds_pb.ts";
import { createListTransport } from "./outbound_lists.ts";

const items = Array.from({ length: 90 }, (_, i) => ({
  tag: `🇩🇪 Berlin ${i}`,
  urlTestDelay: i * 100,
  lastUse: 2n ** 50n,
}));
const listWith = (urlTestDelay: number) =>
  create(OutboundGroupListSchema, {
    chainHop: { tag: "hop" },
    items: [
      { tag: "select", selected: "lowest", selectable: true, items: [{ tag: "🇫🇷 Paris", urlTestDelay }, ...items] },
      { tag: "lowest", keepTopPicking: true, items },
      { tag: "empty" },
    ],
  });

test.for([1, 100, 5000, 1_000_000])("lists that come in pieces of %i bytes are read whole", async (size) => {
  // The empty list is a header of five bytes with nothing after it. The last two lists are equal,
  // which the final check relies on.
  const sent = [listWith(80), create(OutboundGroupListSchema), listWith(70), listWith(90), listWith(90)];
  const bytes = Buffer.concat(sent.map((list) => encodeEnvelope(0, toBinary(OutboundGroupListSchema, list))));
  // The read limit of 10 bytes is far below a filled list, yet the lists pass, because the library
  // itself only sees an empty message in place of each.
  const transport = createListTransport({
    baseUrl: "https://core.example",
    useBinaryFormat: true,
    interceptors: [],
    acceptCompression: [],
    sendCompression: null,
    compressMinBytes: 0,
    readMaxBytes: 10,
    writeMaxBytes: 10,
    httpClient: async () => ({
      status: 200,
      header: new Headers({ "content-type": "application/grpc+proto" }),
      trailer: new Headers({ "grpc-status": "0" }),
      body: (async function* () {
        // Pieces of one byte split headers, sizes and tags alike, while a million bytes bring all
        // lists at once.
        for (let start = 0; start < bytes.length; start += size) yield bytes.subarray(start, start + size);
      })(),
    }),
  });
  const lists: OutboundGroupList[] = [];
  for await (const list of createClient(Core, transport).outboundsInfo({})) lists.push(list);
  expect(lists).toEqual(sent);
  // `toEqual` would accept a copy, so `toBe` checks that the cached object was used again.
  expect(lists[4]?.items[0]?.items[0]).toBe(lists[3]?.items[0]?.items[0]); // what didn't change costs nothing
});
