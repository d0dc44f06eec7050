import { describe, expect, test } from "vitest";
import { parseContent } from "./parse_content.ts";

const base64 = (text: string) => Buffer.from(text).toString("base64");
const parsed = (text: string) => JSON.parse(parseContent(text));

const vmess = { ps: "Sea", add: "192.0.2.7", port: "8443", id: "id-1", net: "ws", path: "/p", tls: "tls" };

test.each([
  [
    "vless://id-1@vpn.example:8443?type=grpc&serviceName=s&security=reality&pbk=a+b&sni=cdn.example#%F0%9F%8C%8A%20Sea",
    {
      type: "vless",
      tag: "🌊 Sea § 1",
      server: "vpn.example",
      server_port: 8443,
      uuid: "id-1",
      transport: { type: "grpc", service_name: "s" },
      tls: { server_name: "cdn.example", reality: { public_key: "a+b" } },
    },
  ],
  [
    `vmess://${base64(JSON.stringify(vmess))}`,
    { type: "vmess", tag: "Sea § 1", server: "192.0.2.7", server_port: 8443, uuid: "id-1", transport: { type: "ws" } },
  ],
  [
    `ss://${base64("aes-256-gcm:a:b")}@[2001:db8::1]:8388`,
    { type: "shadowsocks", server: "2001:db8::1", server_port: 8388, method: "aes-256-gcm", password: "a:b" },
  ],
  [`ss://${base64("aes-256-gcm:a@b@vpn.example:99")}#Old`, { tag: "Old § 1", server_port: 99, password: "a@b" }],
  [
    "hy2://user:word@vpn.example:443,5000-6000/?insecure=1",
    { type: "hysteria2", server_port: 443, password: "user:word" },
  ],
  ["naive+https://me:a%3Ab@vpn.example", { type: "naive", server_port: 443, username: "me", password: "a:b" }],
  ["http://me:word@192.0.2.7:80", { type: "http", server_port: 80, username: "me", password: "word" }],
])("%s is one outbound", (link, outbound) => {
  expect(parsed(link)).toMatchObject({ outbounds: [outbound] });
});

test("a list is read however it is wrapped in Base64", () => {
  const lines = ["trojan://a@vpn.example#A", "ss://nothing", "vless://b@vpn.example#B", "tuic://c:d@vpn.example#C"];
  const list = lines.join("\n");
  const oneLineHidden = lines.map((line, i) => (i === 2 ? base64(line) : line)).join("\n");
  const wrapped = base64(list).replace(/.{76}/g, "$&\r\n");
  for (const text of [list, `# title: x\n\n${oneLineHidden}`, base64(list), wrapped, lines.map(base64).join("\n")]) {
    expect(parsed(text).outbounds.map(({ tag }: { tag: string }) => tag)).toEqual(["A § 1", "B § 2", "C § 3"]);
  }
});

test("WireGuard and OpenVPN texts become endpoints", () => {
  const wireguard = `[Interface]
    PrivateKey = own=
    Address = 10.0.0.2/32, 2001:db8::2/128
    [Peer]
    PublicKey = theirs= # the server's
    Endpoint = [2001:db8::1]:51820`;
  expect(parsed(wireguard).endpoints).toMatchObject([
    {
      type: "wireguard",
      server: "2001:db8::1",
      server_port: 51820,
      private_key: "own=",
      peer_public_key: "theirs=",
      local_address: ["10.0.0.2/32", "2001:db8::2/128"],
    },
  ]);
  const openvpn = `client
    proto tcp
    remote vpn.example 443
    <auth-user-pass>\nme\nword\n</auth-user-pass>
    <ca>\nremote is no directive here\n</ca>
    peer-fingerprint AB:01`;
  expect(parsed(openvpn).endpoints).toMatchObject([
    {
      type: "openvpn-client",
      server: "vpn.example",
      server_port: 443,
      network: "tcp",
      username: "me",
      password: "word",
      tls: { certificate: "remote is no directive here", peer_fingerprint: ["ab01"] },
    },
  ]);
});

describe("a content without a usable server", () => {
  test.each([
    [" \n", "the content is empty"],
    ["<!DOCTYPE html><p>trojan://a@vpn.example", "the content is a web page"],
    ["https://site.example/subscription", "the content holds no server"],
    ['{"outbounds":[]}', "the content holds no server"],
    ["[Interface]\nPrivateKey = own=", "the content holds no server"],
    ['{"outbounds":[{"tag":"a","detour":"b"}]}', 'the detour of "a" is not found: b'],
  ])("%j is refused", (content, reason) => {
    expect(() => parseContent(content)).toThrow(reason);
  });
});
