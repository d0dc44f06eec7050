/** Asks for the IPv4 address of a name. */
export function dnsQuery(name: string, id: number): Uint8Array {
  const labels = name.split(".").filter(Boolean);
  const bytes = labels.flatMap((label) => [label.length, ...new TextEncoder().encode(label)]);
  return Uint8Array.of(id >> 8, id & 0xff, 1, 0, 0, 1, 0, 0, 0, 0, 0, 0, ...bytes, 0, 0, 1, 0, 1);
}

/** Whatever the answer says. */
export const isDnsReply = (bytes: Uint8Array, id: number): boolean =>
  bytes.length >= 12 && bytes[0] === id >> 8 && bytes[1] === (id & 0xff) && ((bytes[2] ?? 0) & 0x80) !== 0;
