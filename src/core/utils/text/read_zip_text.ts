import { Inflate } from "fflate";
import { decodeTextBytes } from "./decode_text.ts";

const entryLimit = 262_144;
/** Far above any subscription; entries that share their bytes would otherwise fill the memory or freeze the page. */
const totalLimit = 256 * entryLimit;
/** Deflate makes up to this many bytes of one. */
const highestRatio = 1032;
/** So few packed bytes are inflated at a time that an entry is refused soon after it has passed its limit. */
const step = 256;
/** The most that is inflated of an entry before it is refused. */
const refusedSize = entryLimit + step * highestRatio;

/** The texts in a ZIP archive, joined; empty for what is none. */
export function readZipText(archive: Uint8Array): string {
  const texts: string[] = [];
  let total = 0;
  for (const entry of readDirectory(archive)) {
    if (total > totalLimit) break;
    if (isLeftOut(entry.name.replaceAll("\\", "/"))) continue;
    try {
      const content = readEntry(archive, entry);
      total += Math.max(content.length, entry.packedSize);
      texts.push(decodeTextBytes(content));
    } catch {
      // It is damaged, encrypted or too large; the others may be fine.
      total += refusedSize;
    }
  }
  return texts.join("\n#===\n");
}

function isLeftOut(path: string): boolean {
  const segments = path.split("/");
  const name = segments.at(-1) ?? "";
  return name === "" || name.startsWith("._") || segments.includes("__MACOSX");
}

interface Entry {
  readonly name: string;
  readonly isEncrypted: boolean;
  readonly method: number;
  readonly packedSize: number;
  readonly offset: number;
}

/** Read here because fflate gives up on the whole archive for one damaged entry, and hides where entries lie. */
function* readDirectory(archive: Uint8Array): Generator<Entry> {
  const view = viewOf(archive);
  // The end record is 22 bytes and a comment of up to 65,535.
  let end = archive.length - 22;
  while (end >= 0 && view.getUint32(end, true) !== 0x06054b50) end--;
  if (end < 0) return;
  let at = view.getUint32(end + 16, true);
  while (at + 46 <= end && view.getUint32(at, true) === 0x02014b50) {
    const nameEnd = at + 46 + view.getUint16(at + 28, true);
    yield {
      name: decodeTextBytes(archive.subarray(at + 46, nameEnd)),
      isEncrypted: (view.getUint16(at + 8, true) & 1) === 1,
      method: view.getUint16(at + 10, true),
      packedSize: view.getUint32(at + 20, true),
      offset: view.getUint32(at + 42, true),
    };
    at = nameEnd + view.getUint16(at + 30, true) + view.getUint16(at + 32, true);
  }
}

function readEntry(archive: Uint8Array, { isEncrypted, method, packedSize, offset }: Entry): Uint8Array {
  const header = viewOf(archive.subarray(offset, offset + 30));
  const start = offset + 30 + header.getUint16(26, true) + header.getUint16(28, true);
  const packed = archive.subarray(start, start + packedSize);
  if (isEncrypted || packed.length < packedSize || packedSize > refusedSize) throw new Error("unreadable");
  if (method === 8) return inflate(packed);
  if (method !== 0 || packedSize > entryLimit) throw new Error("unreadable");
  return packed;
}

/** The size is counted while inflating, in small steps: what an archive claims about it may be a lie. */
function inflate(packed: Uint8Array): Uint8Array {
  const content = new Uint8Array(Math.min(entryLimit, packed.length * highestRatio));
  let size = 0;
  const inflater = new Inflate((chunk) => {
    // Throws when it is too much.
    content.set(chunk, size);
    size += chunk.length;
  });
  for (let at = 0; at < packed.length; at += step) {
    inflater.push(packed.subarray(at, at + step), at + step >= packed.length);
  }
  return content.subarray(0, size);
}

function viewOf(bytes: Uint8Array): DataView {
  return new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
}
