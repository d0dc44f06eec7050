import { expect, it } from "vitest";
import { type ProxyAddress, socksLink, telegramLink } from "./proxy_links.ts";

it.for<[ProxyAddress, string, string]>([
  [
    { host: "127.0.0.1", port: 12334, secret: "" },
    "socks://127.0.0.1:12334#Localhost only",
    "tg://socks?server=127.0.0.1&port=12334",
  ],
  [
    { host: "fe80::1", port: 1024, secret: "a@b:c d" },
    "socks://korvane:a%40b%3Ac%20d@[fe80::1]:1024#Localhost only",
    "tg://socks?server=fe80%3A%3A1&port=1024&user=korvane&pass=a%40b%3Ac+d",
  ],
])("other apps can read %j", ([address, socks, telegram]) => {
  expect([socksLink(address, "Localhost only"), telegramLink(address)]).toEqual([socks, telegram]);
});
