/*
 * Tests loadClientIdentity on a development device whose files can be inspected and damaged from
 * outside. Each test gets a fresh device, and a repeated load must find its identity in the stored
 * files.
 */
import { createPrivateKey, X509Certificate } from "node:crypto";
import { readFileSync, statSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { createDevice, type DevelopmentDevice } from "../../../host/device/create_device.ts";
import { loadClientIdentity } from "./client_identity.ts";
import { makeClientIdentity } from "./make_client_identity.ts";

let device: DevelopmentDevice;
beforeEach(() => {
  device = createDevice();
});
afterEach(async () => {
  vi.useRealTimers();
  await device.close();
});
const load = () => loadClientIdentity(device.connect().files);
const keyFile = () => join(device.directory, "base/grpc/client.key");

test("the identity is made once, and nobody else may read its key", async () => {
  const identity = await load();
  const certificate = new X509Certificate(identity.certificate);
  expect(certificate.subject).toBe("CN=korvane");
  expect(certificate.checkPrivateKey(createPrivateKey(identity.key))).toBe(true);
  // The mask keeps the permission bits; 0o600 lets the owner read and write and gives others
  // nothing.
  expect(statSync(keyFile()).mode & 0o777).toBe(0o600);
  expect(await load()).toEqual(identity);
});

test("an identity of no use is replaced whole", async () => {
  let last = await load();
  // The first harm leaves a key without its PEM end marker, which fails to parse. The second
  // stores an intact key of another pair, which only the signature check exposes.
  const harms: (() => void | Promise<void>)[] = [
    () => writeFileSync(keyFile(), last.key.slice(0, last.key.length / 2)),
    async () => writeFileSync(keyFile(), (await makeClientIdentity()).key),
  ];
  for (const harm of harms) {
    await harm();
    const next = await load();
    expect(next.certificate, String(harm)).not.toBe(last.certificate);
    expect(readFileSync(keyFile(), "utf8")).toBe(next.key);
    expect(await load()).toEqual(next);
    last = next;
  }
});
