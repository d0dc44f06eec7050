import type { Entry } from "./configuration.ts";

/** The endpoint of an OpenVPN configuration file; none when it names no server. */
export function parseOpenvpn(text: string): Entry | undefined {
  const blocks: Record<string, string> = {};
  const directives = text.replace(/<([\w-]+)>\s*(.*?)\s*<\/\1>/gs, (_, name, content) => {
    blocks[name] = content;
    return "";
  });
  const valuesOf = (name: string) =>
    [...directives.matchAll(new RegExp(`^\\s*${name}\\s+(.*)$`, "gm"))].map(([, values = ""]) =>
      values.trim().split(/\s+/),
    );
  const port = valuesOf("port")[0]?.[0] ?? 1194;
  const protocol = valuesOf("proto")[0]?.[0] ?? "udp";
  const servers = valuesOf("remote").map(([server, ownPort]) => ({ server, server_port: Number(ownPort ?? port) }));
  const [first] = servers;
  if (!first) return undefined;
  const [username, password] = blocks["auth-user-pass"]?.split(/\r?\n/) ?? [];
  const fingerprints = (blocks["peer-fingerprint"]?.split(/\s+/) ?? valuesOf("peer-fingerprint").flat()).map((value) =>
    value.replaceAll(":", "").toLowerCase(),
  );
  return {
    type: "openvpn-client",
    tag: first.server,
    ...first,
    servers: servers.length > 1 ? servers : undefined,
    network: (valuesOf("remote")[0]?.[2] ?? protocol).startsWith("tcp") ? "tcp" : "udp",
    username,
    password,
    tls: {
      certificate: blocks.ca,
      peer_fingerprint: fingerprints.length > 0 ? fingerprints : undefined,
      client_certificate: blocks.cert,
      client_key: blocks.key,
    },
    tls_auth: blocks["tls-auth"],
    tls_crypt: blocks["tls-crypt"],
  };
}
