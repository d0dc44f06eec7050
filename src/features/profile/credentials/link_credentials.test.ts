import { expect, test } from "vitest";
import { basicAuthOf, withBasicAuth, withMaskedPassword } from "./link_credentials.ts";

test.each(["https://vpn.example:443/a/../b?x=%7e#Home", "HTTPS://old:pass@vpn.example", "https://a@b@vpn.example/@c"])(
  "%s takes any user name and password, and stays as it was but for them",
  (link) => {
    const credentials = { username: "jo@home:1", password: "p@s:/#% ü" };
    const signed = withBasicAuth(` ${link}\n`, credentials);
    expect(basicAuthOf(signed)).toEqual(credentials);
    expect(basicAuthOf(withMaskedPassword(signed))).toEqual({ ...credentials, password: "***" });
    expect(new URL(signed).host).toBe("vpn.example");
    expect(signed.replace(/\/\/[^/]*@/, "//")).toBe(link.replace(/\/\/[^/]*@/, "//"));
  },
);

test.each([
  ["https://vpn.example/a@b", null],
  ["https://@vpn.example/", null],
  ["https://me@vpn.example/", { username: "me", password: "" }],
  ["https://me:50%:a@vpn.example/", { username: "me", password: "50%:a" }],
])("the credentials in %s", (link, credentials) => {
  expect(basicAuthOf(link)).toEqual(credentials);
  expect(withMaskedPassword(link)).toBe(link.replace("50%:a", "***"));
});
