import { expect, test } from "vitest";
import { redact } from "./redact.ts";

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
  [`psk=word {"auth_str":"word","auth":"d29yZA=="} auth: failed`, `psk=*** {"auth_str":***,"auth":***} auth: failed`],
  [`{"private_key_passphrase":"word"}`, `{"private_key_passphrase":***}`],
])("a log loses its secrets: %s", (line, shared) => {
  expect(redact(line, "secrets")).toBe(shared);
});

const site = "youtube.com باز نمی‌شود، nor do 203.0.113.7, 2001:db8::7 and www.a.example since 2.5.7";

test.each([
  [site, site],
  ["https://a.example/watch?v=1 on a Galaxy-S21-Ultra-5G", "https://a.example/watch?*** on a Galaxy-S21-Ultra-5G"],
  ["https://me:word@a.example/sub/a1b2c3d4e5f6g7h8#Home", "https://***@a.example/sub/***#Home"],
  ["https://a.example/sub/VQFKaJiAdfwFZ2-kbpKioA fails", "https://a.example/sub/*** fails"],
  [
    "WireGuard/Shadowsocks-2022, a.example/wiki/Radio_and_television",
    "WireGuard/Shadowsocks-2022, a.example/wiki/Radio_and_television",
  ],
  ["my id 3FA85F64-5717-4562-B3FC-2C963F66AFA6 is refused", "my id *** is refused"],
  ["me:word@192.0.2.7:1080, mail:me@a.example, password: word", "***@192.0.2.7:1080, mail:me@a.example, password: ***"],
])("what the user has typed loses only its keys: %s", (text, shared) => {
  expect(redact(text, "typed")).toBe(shared);
});

test.each([
  ["panic: dial tcp 192.0.2.7:443: refused by 2001:db8::7.", "panic: dial tcp ***:443: refused by ***."],
  ["listen udp [2001:db8::7]:53, version 1.2.3", "listen udp [***]:53, version 1.2.3"],
  ["addr:2001:db8::7: refused, /2001:db8:0:0:0:0:0:7:443", "addr:***: refused, /***:443"],
  [`lookup vpn.example on host "a.example"`, `lookup *** on host "***"`],
  ["get https://me:word@a.example/s or b.cc:8443", "get https://***@***/*** or ***:8443"],
  ["Failed to connect to srv.example/192.0.2.7:443", "Failed to connect to ***/***:443"],
  ["valid for *.cdn.example, not SRV.EXAMPLE or sRv.ExAmPlE.cOm.", "valid for *.***, not *** or ***."],
  [`{"server":"srv.example","uuid":"1b9d"}`, `{"server":"***","uuid":***}`],
  ["outbound/vless[srv.example-2]: PING srv.example(192.0.2.7)", "outbound/vless[***]: PING ***(***)"],
  ["no answer\n  at srv.example (timeout)", "no answer\n  at *** (timeout)"],
  ["login of first.last+vpn@mail.example, me%40mail.example", "login of ***@***, ***%***"],
  ["java.net.UnknownHostException: app.example", "java.net.UnknownHostException: ***"],
  ["Version/4.0 Chrome/143.0.0.0 Mobile from 10.0.0.1", "Version/4.0 Chrome/143.0.0.0 Mobile from ***"],
])("a report loses its addresses, too: %s", (text, shared) => {
  expect(redact(text, "secretsAndAddresses")).toBe(shared);
});

test("a report keeps the classes, functions and files of its stack traces", () => {
  const traces = `03:04:05.123 [ERROR] [app.Vpn] [core.singbox] ConnectionStatus.connected() in app.log, route.go:118
Process: com.korvane.app, PID: 7
java.lang.NullPointerException: Attempt to invoke 'int java.lang.String.length()'
	at com.korvane.app.Vpn$start$1.invokeSuspend(Vpn.kt:42)
	at android.os.MessageQueue.nativePollOnce(Native Method)
	at ab.cd.ef(SourceFile:1)
goroutine 71 [running]:
code.example/korvane/core/route.(*Router).dial(0xc000124000, {0x1a2b3c, 0x4?}, ...)
	/go/pkg/mod/code.example/korvane/core@v1.2.3/route/router.go:118 +0x1c
runtime.goexit({})
created by net/http.(*Server).Serve in goroutine 1
    #00 pc 000000000004e1b0  /system/lib64/libc.so (abort+168)
    at async ProxyRepository.select (https://app.example/assets/index-a1.js:10:52)`;
  expect(redact(traces, "secretsAndAddresses")).toBe(traces);
});
