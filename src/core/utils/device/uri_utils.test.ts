import { afterAll, beforeEach, expect, test } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { logRing } from "../../logger/log_ring.ts";
import { UriUtils } from "./uri_utils.ts";

const device = createDevice();
afterAll(() => device.close());
const uriUtils = new UriUtils(device.connect().device);

beforeEach(() => {
  logRing.clear();
  device.switches.turn({ userAgrees: true });
});
const warnings = () => logRing.view("app", "WARNING", "").map(({ message }) => message);

test("opens links in another app and tells when none did", async () => {
  await expect(uriUtils.tryLaunch("https://a.example/?a=b")).resolves.toBe(true);
  await expect(uriUtils.tryLaunch("tg://resolve?domain=korvane")).resolves.toBe(true);
  expect(device.recorded.openedLinks).toEqual(["https://a.example/?a=b", "tg://resolve?domain=korvane"]);

  device.switches.turn({ userAgrees: false });
  await expect(uriUtils.tryLaunch("https://me:secret@a.example")).resolves.toBe(false);
  expect(warnings()).toEqual(["no app opened [https://***@a.example]"]);
});

test("never opens what could run code or reach the app's files", async () => {
  device.recorded.openedLinks.length = 0;
  for (const uri of [
    "JavaScript:alert(1)",
    " javascript:alert(1)",
    "java\nscript:alert(1)",
    "file:///etc",
    "intent:#Intent;end",
  ]) {
    await expect(uriUtils.tryLaunch(uri)).resolves.toBe(false);
  }
  expect(device.recorded.openedLinks).toEqual([]);
});

test("shares a file by its path or address", async () => {
  await expect(uriUtils.tryShareFile("/data/a b.txt", "text/plain", "Look")).resolves.toBe(true);
  await expect(uriUtils.tryShareFile("file:///data/a%20b.txt")).resolves.toBe(true);
  await expect(uriUtils.tryShareFile("file:///%zz")).resolves.toBe(false);
  expect(device.recorded.shares).toEqual([
    { path: "/data/a b.txt", mimeType: "text/plain", text: "Look" },
    { path: "/data/a b.txt" },
  ]);
  expect(warnings()).toEqual([expect.stringContaining("error sharing file [file:///%zz]: URIError")]);
});
