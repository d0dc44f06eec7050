import { expect, test } from "vitest";
import {
  isDomain,
  isDomainSuffix,
  isIpCidr,
  isPortOrPortRange,
  isProcessName,
  isProcessPath,
  isProxyFilter,
  isUrl,
} from "./text_checks.ts";

const cases: [check: (text: string) => boolean, accepted: string[], refused: string[]][] = [
  [
    isUrl,
    ["HTTP://1.2.3.4:80/x", " https://user:p@ss@a.example/s ", "https://пример.рф", "https://my-host.example"],
    ["", "http://localhost", "http://localhost/x@a.example", "https://-a.example", "a.example", "ws://a.example"],
  ],
  [isDomain, ["a.example", "xn--a.b-c.co"], ["example", ".a.example", "a..example", "a_b.example", "a.e", "é.com"]],
  [isDomainSuffix, ["com", ".com", "_dmarc.a.example"], ["", ".", "a", "..com", "a.ex_ample", "a.com\n"]],
  [
    isIpCidr,
    ["10.0.0.0/8", "1.2.3.4", "::/0", "2001:db8::1/128", "::ffff:1.2.3.4"],
    [
      "10.0.0.0/33",
      "10.0.0.0/08",
      "10.0.0/8",
      "1.2.3.4/8/8",
      "1.2.3.4/",
      "256.1.1.1",
      "::1/129",
      "1::2::3",
      "::1]:80/8",
    ],
  ],
  [isPortOrPortRange, ["1", "65535", "9000:80"], ["", "0", "080", "65536", "1-2", "1:2:3", "80:"]],
  [isProcessName, ["chrome.exe", "my app"], ["", "a\\b"]],
  [
    isProcessPath,
    ["/usr/bin/env", "C:\\Program Files\\a b.EXE", "c:\\x.com"],
    ["", "/", "/usr/", "//usr", "usr/bin", "C:\\a\\\\b.exe", "C:\\b.txt", "C:\\a<b\\b.exe", "C:\\b .exe", "C:\\.exe"],
  ],
  [
    isProxyFilter,
    ["", " ", "(?i)germany", "(?P<a>x)|(?i-s:y)", "\\101", "a\\\\", "\\\\c", "[a-z]+\\.\\d", "^*.a", "[^*]$??"],
    ["a(?=b)", "a(?<!b)", "\\1", "\\c", "\\é", "a\\", "(", "(?x)a", "a**", "^**", "*.google.com"],
  ],
];

for (const [check, accepted, refused] of cases) {
  test(check.name, () => {
    expect(accepted.filter((text) => !check(text))).toEqual([]);
    expect(refused.filter(check)).toEqual([]);
  });
}
