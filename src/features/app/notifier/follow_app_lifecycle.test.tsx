import { afterAll, expect, test } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { stub } from "../../../../testing/stub.ts";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { ProviderContainer } from "../../../core/state/container.ts";
import type { KorvaneCoreService } from "../../../korvanecore/korvane_core_service.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";
import { followAppLifecycle } from "./follow_app_lifecycle.ts";

const device = createDevice();
afterAll(() => device.close());

test("the link to the core is set up when the app comes back from out of sight, and closed in the background", () => {
  const calls: string[] = [];
  const core = { init: async () => calls.push("init"), closeFront: async () => calls.push("close") };
  const platform = device.connect();
  const app = new ProviderContainer({
    overrides: [
      stub(platformProvider, () => platform),
      stub(korvaneCoreServiceProvider, () => core as unknown as KorvaneCoreService),
    ],
  });
  const end = followAppLifecycle(app);
  const callsAfter = (...states: readonly ("resumed" | "inactive" | "hidden" | "paused")[]) => {
    for (const lifecycle of states) device.switches.turn({ lifecycle });
    return calls.splice(0);
  };
  expect(callsAfter()).toEqual(["init"]); // seen from the start
  expect(callsAfter("inactive", "resumed")).toEqual([]);
  expect(callsAfter("hidden", "resumed")).toEqual(["init"]);
  expect(callsAfter("hidden", "paused", "hidden", "inactive", "resumed")).toEqual(["close", "init"]);
  end();
  expect(callsAfter("paused")).toEqual([]);
});
