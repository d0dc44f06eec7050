import { expect, it } from "vitest";
import { AppInfoEntity } from "./app_info_entity.ts";

it("tells servers, users and reports what the app is", () => {
  const device = {
    appName: "Korvane",
    version: "1.2.3",
    buildNumber: "45",
    operatingSystem: "android",
    operatingSystemVersion: "14",
    architecture: "arm64",
    processors: 8,
    executable: "app_process64",
  };
  const app = new AppInfoEntity(device, "general", "prod");
  expect(app.userAgent).toBe("KorvaneNext/1.2.3 (android) like ClashMeta v2ray sing-box");
  expect(app.format()).toBe("Korvane v1.2.3 (45) [prod]\ngeneral release\nandroid [14]");
  expect([app, new AppInfoEntity(device, "general", "dev")].map((info) => info.presentVersion)).toEqual([
    "1.2.3",
    "1.2.3 dev",
  ]);
});
