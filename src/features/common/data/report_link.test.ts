import { afterAll, expect, test } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { startForTest } from "../../../../testing/start_for_test.ts";
import { telegramReportLink, telegramReportLinkFor } from "./report_link.ts";

const device = createDevice();
afterAll(() => device.close());

const told = (link: string) => {
  const start = new URL(link).searchParams.get("start") ?? "";
  return { text: Buffer.from(start, "base64url").toString(), length: start.length };
};

test.each([
  [{}, "os=android;ov=14;v=123;pm=apk;t=b;l=en;a=arm64"],
  [{ ov: "14 (SDK 34) ü" }, "os=android;ov=14SDK34;v=123;pm=apk;t=b;l=en"],
  [{ ov: "14.0.0-generic-build" }, "os=android;ov=14.0.0-generic-bu;v=123;pm=apk;t=b"],
  [{ t: "s", sv: "netflix" }, "os=android;ov=14;v=123;pm=apk;t=s;sv=netflix"],
  [{ t: "s", sv: "google_search" }, "os=android;ov=14;v=123;t=s;sv=google_search"],
  [{ t: "s", sv: "a_service_with_a_long_id" }, "os=android;v=123;t=s;sv=a_service_with_a_long_id"],
  [{ t: "s", sv: "x".repeat(40) }, "os=android;v=123;t=s"],
])("the bot is told the most that the messenger passes on: %o", (known, text) => {
  const facts = { os: "android", ov: "14", v: "123", pm: "apk", t: "b", sv: "", l: "en", a: "arm64", ...known };
  const { text: passedOn, length } = told(telegramReportLink(facts));
  expect(passedOn).toBe(text);
  expect(length).toBeLessThanOrEqual(64);
});

test("a television says what it is", async () => {
  device.switches.turn({ television: true, locales: ["pt-BR"] });
  const app = await startForTest(device.connect());
  expect(told(await telegramReportLinkFor(app, "apps")).text).toMatch(/^os=tv;ov=14;v=1;pm=apk;t=a;l=\w\w;a=\w+$/);
});
