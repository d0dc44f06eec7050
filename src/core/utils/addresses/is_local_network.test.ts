import { expect, test } from "vitest";
import { isLocalNetwork } from "./is_local_network.ts";

test("only addresses that the internet doesn't know are local", () => {
  const local = ["127.8.9.1", "10.0.0.1", "172.16.0.1", "172.31.9.9", "192.168.1.7", "169.254.3.4"];
  const localIpv6 = ["::1", "fd12::1", "FC00::", "fe80::1", "febf::2%wlan0", "::ffff:192.168.1.7", "::ffff:a00:1"];
  const others = ["8.8.8.8", "172.15.0.1", "172.32.0.1", "192.169.0.1", "100.64.0.1", "1.10.0.1", "0.0.0.0"];
  const othersIpv6 = ["2001:db8::1", "fec0::1", "::ffff:8.8.8.8", "::ffff:1:a00:1", "::2", "::", "fd::1", "fd:1::"];
  const noAddresses = ["", "localhost", "10.0.0.1.example", "192.168.1", "fd12::1]@a.example/["];
  expect([...local, ...localIpv6].filter((address) => !isLocalNetwork(address))).toEqual([]);
  expect([...others, ...othersIpv6, ...noAddresses].filter(isLocalNetwork)).toEqual([]);
});
