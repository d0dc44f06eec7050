/** An address with its middle hidden, for screens that others may see. */
export function obscureIp(address: string): string {
  if (address.includes(".")) {
    return `${address.slice(0, address.indexOf("."))}.*.*.${address.slice(address.lastIndexOf(".") + 1)}`;
  }
  if (!address.includes(":")) return "*.*.*.*";
  const [first, ...rest] = address.split(":");
  return [first, ...rest.map((group) => "*".repeat(group.length))].join(":");
}
