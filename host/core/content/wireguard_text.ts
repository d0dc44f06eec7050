import type { Entry } from "./configuration.ts";

/** The endpoint of a WireGuard configuration file; none when it names no server. */
export function parseWireguard(text: string): Entry | undefined {
  const sections = text
    .split(/^\s*(?=\[)/m)
    .filter((section) => /^\[(?:interface|peer)\]/i.test(section))
    .map((section) => ({ isPeer: /^\[peer/i.test(section), ...parseSection(section) }));
  const device = sections.find(({ isPeer }) => !isPeer)?.values ?? {};
  const peers = sections.filter(({ isPeer, values }) => isPeer && values.endpoint).map(({ values }) => peerOf(values));
  const [first] = peers;
  if (!first) return undefined;
  return {
    type: "wireguard",
    tag: first.server,
    server: first.server,
    server_port: first.server_port,
    local_address: list(device.address),
    private_key: device.privatekey,
    peer_public_key: first.public_key,
    pre_shared_key: first.pre_shared_key,
    mtu: device.mtu ? Number(device.mtu) : undefined,
    peers: peers.length > 1 ? peers : undefined,
  };
}

function parseSection(section: string) {
  const values: Record<string, string> = {};
  for (const line of section.split("\n")) {
    const [, key, value] = /^\s*(\w+)\s*=\s*([^#]*)/.exec(line) ?? [];
    if (key && value) values[key.toLowerCase()] = value.trim();
  }
  return { values };
}

function peerOf(values: Record<string, string>) {
  const [, server = "", port] = /^\[?(.*?)\]?:(\d+)$/.exec(values.endpoint ?? "") ?? [];
  return {
    server,
    server_port: Number(port),
    public_key: values.publickey,
    pre_shared_key: values.presharedkey,
    allowed_ips: list(values.allowedips),
  };
}

function list(text = "") {
  return text
    .split(",")
    .map((item) => item.trim())
    .filter(Boolean);
}
