import { expect, test } from "vitest";
import { ovpnNeedsCredentials, ovpnServer, ovpnWithCredentials } from "./ovpn_text.ts";

const text = "client\r\n  remote vpn.example 1194\r\nauth-user-pass\r\n<ca>\r\nAA==\r\n</ca>";

test("an OpenVPN text gets one pair of credentials, however many it had", () => {
  expect(ovpnNeedsCredentials(text)).toBe(true);
  const first = ovpnWithCredentials(text, { username: "a", password: "b" });
  const second = ovpnWithCredentials(`${first}\n${first}`, { username: "$&", password: "d" });
  expect(second.endsWith("</ca>\n<auth-user-pass>\n$&\nd\n</auth-user-pass>\n")).toBe(true);
  expect(second.match(/<auth-user-pass>/g)).toHaveLength(1);
  expect(ovpnNeedsCredentials(second)).toBe(false);
});

test.each([
  "auth-user-pass", // without a server
  "remote vpn.example\n# auth-user-pass",
  "remote vpn.example\nauth-user-password x",
])("%j wants no credentials", (other) => {
  expect(ovpnNeedsCredentials(other)).toBe(false);
});

test("the server names an OpenVPN text", () => {
  expect([ovpnServer(text), ovpnServer("client")]).toEqual(["vpn.example", "OpenVPN"]);
});
