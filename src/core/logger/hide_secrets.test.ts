/*
 * Checks which parts of a log line hideSecrets masks and which stay readable, such as hosts and
 * ports.
 */
import { expect, test } from "vitest";
import { hideSecrets } from "./hide_secrets.ts";

// The stack line keeps its path because the ":10:52" at its end marks a place in code. "no token
// for" stays as it is, since a name counts only with ":" or "=" after it.
test.each([
  ["dial trojan://word@vpn.example:443: refused", "dial trojan://***@vpn.example:443: refused"],
  ["uuid=1b9d-aa, port=443", "uuid=***, port=443"],
  [`{"server":"a","password":"a \\"b\\" c","port":1}`, `{"server":"a","password":***,"port":1}`],
  [`"{\\"private_key\\":\\"ab=\\",\\"mtu\\":1}"`, `"{\\"private_key\\":***,\\"mtu\\":1}"`],
  [
    `Get "https://a.example/sub/t0ken": context deadline exceeded`,
    `Get "https://a.example/***": context deadline exceeded`,
  ],
  [
    "korvane://import/https://a.example/t0ken#Home (file:///data/app.log)",
    "korvane://import/***#Home (file:///data/app.log)",
  ],
  [
    "    at open (http://127.0.0.1:4180/assets/index-a1.js:10:52)",
    "    at open (http://127.0.0.1:4180/assets/index-a1.js:10:52)",
  ],
  ["Authorization: Bearer abc.def", "Authorization: ***"],
  ["outbound/vless[Home]: no token for 192.0.2.1", "outbound/vless[Home]: no token for 192.0.2.1"],
])("%s", (line, shared) => {
  expect(hideSecrets(line)).toBe(shared);
});
