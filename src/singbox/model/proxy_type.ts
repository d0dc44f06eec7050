/** The kinds of proxies that the core knows, with the names that people know them by. */
const labels = {
  shadowsocks: "Shadowsocks",
  shadowsocksr: "ShadowsocksR",
  vless: "VLESS",
  vmess: "VMess",
  trojan: "Trojan",
  naive: "Naive",
  wireguard: "WireGuard",
  hysteria: "Hysteria",
  hysteria2: "Hysteria2",
  tuic: "TUIC",
  juicity: "Juicity",
  shadowquic: "ShadowQUIC",
  gooserelay: "GooseRelay",
  anytls: "AnyTLS",
  shadowtls: "ShadowTLS",
  ssh: "SSH",
  tor: "Tor",
  socks: "SOCKS",
  http: "HTTP",
  warp: "WARP",
  masque: "MASQUE",
  psiphon: "Psiphon",
  mieru: "Mieru",
  awg: "Awg",
  dnstt: "DNSTT",
  "ikev2-client": "IKEv2",
  xray: "xray",
} as const;

export type ProxyType = keyof typeof labels | "unknown";

export const ProxyType = {
  fromJson(text: string): ProxyType {
    const name = text.toLowerCase();
    return Object.hasOwn(labels, name) ? (name as ProxyType) : "unknown";
  },

  /** None for an unknown type. */
  label: (type: ProxyType): string | undefined => (type === "unknown" ? undefined : labels[type]),
};
