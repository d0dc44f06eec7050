import { create, type MessageInitShape } from "@bufbuild/protobuf";
import { act, fireEvent, screen, waitFor } from "@testing-library/react";
import { afterEach, beforeEach, expect, it, test } from "vitest";
import { createDevice, type DevelopmentDevice } from "../../../../../host/device/create_device.ts";
import { renderForTest } from "../../../../../testing/render_for_test.tsx";
import { startForTest } from "../../../../../testing/start_for_test.ts";
import { dialogNotifierProvider } from "../../../../core/router/dialog/dialog_notifier.ts";
import type { ProviderContainer } from "../../../../core/state/container.ts";
import { valueOrThrow } from "../../../../core/utils/result.ts";
import { OutboundInfoSchema } from "../../../../korvanecore/generated/kcore/outbounds_pb.ts";
import { korvaneCoreServiceProvider } from "../../../../korvanecore/korvane_core_service_provider.ts";
import { activeProfileProvider } from "../../../profile/data/active_profile.ts";
import { profileDataSourceProvider } from "../../../profile/data/profile_dao.ts";
import { profilePathResolverProvider } from "../../../profile/data/profile_path_resolver.ts";
import { profileRepositoryProvider } from "../../../profile/data/profile_repository.ts";
import { readSingleProxy } from "../../notifier/single_proxy.ts";

let device: DevelopmentDevice;
let platform: ReturnType<DevelopmentDevice["connect"]>;
let app: ProviderContainer;
beforeEach(async () => {
  device = createDevice();
  platform = device.connect();
  app = await startForTest(platform);
});
afterEach(async () => {
  app.dispose();
  await device.close();
});

async function open(outbound: MessageInitShape<typeof OutboundInfoSchema>) {
  renderForTest(app);
  void app.read(dialogNotifierProvider).showProxyInfo(create(OutboundInfoSchema, outbound));
  return screen.findByRole("dialog");
}

const proxy = { tag: "Berlin § 2", tagDisplay: "Berlin § 2", type: "Trojan", host: "b.example", port: 443 };
const config = JSON.stringify({
  outbounds: [
    { type: "trojan", tag: "Berlin", server: "b.example", server_port: 443, password: "p" },
    { type: "trojan", tag: "Paris", server: "p.example", server_port: 443, password: "p" },
  ],
});

async function addProfile() {
  await app.read(korvaneCoreServiceProvider).setup();
  const profiles = await app.read(profileRepositoryProvider.future);
  return valueOrThrow(await profiles.addLocal(config, { name: "Both" }));
}

test("a proxy is copied to a profile of its own", async () => {
  await addProfile();
  await open(proxy);
  fireEvent.click(await screen.findByLabelText("Edit"));
  fireEvent.click(await screen.findByText("Copy and edit"));
  await waitFor(() => expect(app.read(activeProfileProvider).value?.name).toBe("Berlin"));
  const profiles = await app.read(profileRepositoryProvider.future);
  const copy = valueOrThrow(await profiles.getRawConfig(app.read(activeProfileProvider).value?.id ?? ""));
  expect([copy.includes("b.example"), copy.includes("p.example")]).toEqual([true, false]);
});

const encrypted = `kenc://${"x".repeat(100_000)}`;
const encrypt = {
  content: (id: string) =>
    platform.files.write(app.read(profilePathResolverProvider).file(id), new TextEncoder().encode(encrypted)),
  link: (id: string) => app.read(profileDataSourceProvider).edit(id, { type: "remote", url: encrypted }),
};

test.each(["content", "link"] as const)("what a profile with an encrypted %s holds stays in it", async (part) => {
  await encrypt[part](await addProfile());
  await open(proxy);
  await expect(readSingleProxy(app, create(OutboundInfoSchema, proxy))).rejects.toThrow("protected");
  await act(async () => {}); // the dialog has learnt of the lock by now
  expect(screen.queryByLabelText(/^(Edit|Share)/)).toBeNull();
});

it.each([
  [{ urlTestDelay: 120 }, "Ping120 ms"],
  [{ sortDelay: 900 }, "Ping900 ms"],
  [{ sortDelay: 65_000 }, "PingTap to test"],
  [{ urlTestDelay: 65_000 }, "PingFailed"],
  [{ uploadSpeed: 1_250_000n }, "Upload10 Mbps"],
  [{ uploadSpeed: -1n }, "UploadFailed"],
  [{ isGroup: true }, "Upload—"],
  [{ host: "a.example", port: 0 }, "Servera.exampleSpeed"],
  [{ ipinfo: { countryCode: "NL" } }, "CountryNL"],
  [{ ipinfo: { countryCode: "NL" }, serverIpinfo: { countryCode: "DE" } }, "Exit countryNL"],
  [{ error: "it answered as its camouflage site" }, "Why it failedit answered"],
])("%o reads %s", async (outbound, text) => {
  expect(await open({ ...proxy, ...outbound })).toHaveTextContent(text);
});
