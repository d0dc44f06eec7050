import { fireEvent, render, screen, waitFor } from "@testing-library/react";
import { afterEach, beforeEach, expect, test } from "vitest";
import { createDevice, type DevelopmentDevice } from "../../../../host/device/create_device.ts";
import { OverlayHost } from "../../../core/router/overlay_host.tsx";
import { startForTest } from "../../../core/start_up/start_for_test.ts";
import type { ProviderContainer } from "../../../core/state/container.ts";
import { ProviderScope } from "../../../core/state/react.tsx";
import { valueOrThrow } from "../../../core/utils/result.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";
import { profileRepositoryProvider } from "../data/profile_repository.ts";
import type { ProfileEntity } from "../model/profile_entity.ts";
import { shareProfile } from "../notifier/share_profile.ts";

let device: DevelopmentDevice;
let app: ProviderContainer;
beforeEach(async () => {
  device = createDevice();
  app = await startForTest(device.connect());
  await app.read(korvaneCoreServiceProvider).setup();
  render(
    <ProviderScope container={app}>
      <OverlayHost />
    </ProviderScope>,
  );
});
afterEach(async () => {
  app.dispose();
  await device.close();
});

const config = JSON.stringify({ outbounds: [{ type: "trojan", tag: "A", server: "a.example", password: "p" }] });

async function share(content: string) {
  const profiles = await app.read(profileRepositoryProvider.future);
  const id = valueOrThrow(await profiles.addLocal(content, { name: "Home" }));
  void shareProfile(app, valueOrThrow(await profiles.getById(id)) as ProfileEntity);
  await screen.findByText("Home");
}
const tap = (name: RegExp, role = "button") => fireEvent.click(screen.getByRole(role, { name }));
async function choose(step: RegExp, choice: RegExp) {
  tap(step);
  await screen.findByRole("radio", { name: choice });
  tap(choice, "radio");
}
async function copied() {
  await waitFor(() => expect(screen.getByRole("button", { name: "Copy" }).closest("[inert]")).toBeNull());
  tap(/^Copy$/);
  await screen.findByRole("button", { name: "Copied" });
  return device.switches.now.clipboard ?? "";
}

test("nothing can go out the way it was before the user locked it", async () => {
  await share(config);
  await screen.findByRole("button", { name: "Copy" });
  await choose(/^Disguise/, /^None/);
  expect(await copied()).toBe(config);
  await choose(/^Lock/, /^All/);
  expect(screen.getByRole("button", { name: /^Cop/ }).closest("[inert]")).not.toBeNull();
  await screen.findByRole("button", { name: "Copy" });
  expect(await copied()).toMatch(/^kenc:/);
});

test("a protected profile goes out as its provider gave it", async () => {
  const { content } = await app.read(korvaneCoreServiceProvider).configEncrypt(config, "fields", "pw");
  await share(content);
  await screen.findByRole("button", { name: "Copy" });
  expect(screen.queryByRole("button", { name: /^Lock/ })).toBeNull();
  await choose(/^Disguise/, /^None/);
  expect(await copied()).toBe(content);
});
