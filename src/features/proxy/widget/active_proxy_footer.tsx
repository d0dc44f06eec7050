/** The way of the traffic while the tunnel runs; nothing otherwise. */
export function ActiveProxyFooter() {
  return null;
}
