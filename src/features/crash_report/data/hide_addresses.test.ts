import { expect, test } from "vitest";
import { hideAddresses } from "./hide_addresses.ts";

test.each([
  ["panic: dial tcp 192.0.2.7:443: refused by 2001:db8::7.", "panic: dial tcp ***:443: refused by ***."],
  ["listen udp [2001:db8::7]:53, version 1.2.3", "listen udp [***]:53, version 1.2.3"],
  [`lookup vpn.example on host "a.example"`, `lookup *** on host "***"`],
  ["get https://***@a.example/s, then b.example:8443", "get https://***@***/s, then ***:8443"],
  ["at 03:04:05 core/tunnel/route.go:118 +0x1c", "at 03:04:05 core/tunnel/route.go:118 +0x1c"],
  ["at com.korvane.app.Vpn.run(Vpn.java:42)", "at com.korvane.app.Vpn.run(Vpn.java:42)"],
])("%s", (text, shared) => {
  expect(hideAddresses(text)).toBe(shared);
});
