import { fromBinary } from "@bufbuild/protobuf";
import { type OutboundInfo, OutboundInfoSchema } from "../generated/kcore/outbounds_pb.ts";

interface Known {
  readonly bytes: Uint8Array;
  readonly info: OutboundInfo;
}

/** Caches decoded outbounds: one is decoded again only if its bytes have changed since the last group or list. */
export class KnownOutbounds {
  #previous = new Map<number, Known>();
  #current = new Map<number, Known>();

  read(bytes: Uint8Array): OutboundInfo {
    const key = hashOfTag(bytes);
    let known = this.#current.get(key) ?? this.#previous.get(key);
    if (!known || !isSame(known.bytes, bytes)) {
      const copy = bytes.slice(); // the `ByteReader` reuses its buffer
      known = { bytes: copy, info: fromBinary(OutboundInfoSchema, copy) };
    }
    this.#current.set(key, known);
    return known.info;
  }

  /** Drops the cached outbounds that the finished list didn't contain. */
  endList(): void {
    this.#previous = this.#current;
    this.#current = new Map();
  }
}

/**
 * Hashes an outbound's tag, which is its first field and has its size in the second byte. A collision only causes extra
 * decoding.
 */
function hashOfTag(bytes: Uint8Array) {
  const end = Math.min(bytes.length, 2 + (bytes[1] ?? 0));
  let hash = 0;
  for (let i = 0; i < end; i++) hash = Math.imul(hash ^ (bytes[i] as number), 16_777_619);
  return hash >> 1;
}

function isSame(a: Uint8Array, b: Uint8Array) {
  if (a.length !== b.length) return false;
  for (let i = 0; i < a.length; i++) if (a[i] !== b[i]) return false;
  return true;
}
