/** How fast the proxy in use answers, while the tunnel is connected; nothing otherwise. */
export function ActiveProxyDelayIndicator() {
  return null;
}
