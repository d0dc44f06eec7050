import { fromBinary } from "@bufbuild/protobuf";
import { type OutboundInfo, OutboundInfoSchema } from "../generated/kcore/outbounds_pb.ts";

interface Known {
  readonly bytes: Uint8Array;
  readonly info: OutboundInfo;
}

/** Decodes an outbound only when its bytes differ from those that it had in the group or the list before. */
export class KnownOutbounds {
  #before = new Map<number, Known>();
  #now = new Map<number, Known>();

  read(bytes: Uint8Array): OutboundInfo {
    const key = hashOfTag(bytes);
    let known = this.#now.get(key) ?? this.#before.get(key);
    if (!known || !isSame(known.bytes, bytes)) {
      const own = bytes.slice(); // the inflow writes over its bytes
      known = { bytes: own, info: fromBinary(OutboundInfoSchema, own) };
    }
    this.#now.set(key, known);
    return known.info;
  }

  /** Forgets those that the list didn't have. */
  endList(): void {
    this.#before = this.#now;
    this.#now = new Map();
  }
}

/** The tag is the first field, and its size the second byte. Outbounds that share a hash are only decoded more often. */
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
