import { fireEvent, screen, waitFor } from "@testing-library/react";
import { afterEach, beforeEach, expect, test } from "vitest";
import { createDevice, type DevelopmentDevice } from "../../../../host/device/create_device.ts";
import { renderForTest } from "../../../../testing/render_for_test.tsx";
import { startForTest } from "../../../../testing/start_for_test.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import type { ProviderContainer } from "../../../core/state/container.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { localProxyPromptProvider } from "../notifier/local_proxy_prompt.ts";

let device: DevelopmentDevice;
let app: ProviderContainer;
beforeEach(async () => {
  device = createDevice();
  app = await startForTest(device.connect());
  renderForTest(app);
});
afterEach(() => device.close());

const tap = async (name: string | RegExp) => fireEvent.click(await screen.findByRole("button", { name }));
const copied = async (item: string) => {
  await tap(/Copy link/);
  fireEvent.click(await screen.findByText(item));
  await waitFor(() => expect(screen.queryByRole("menu")).toBeNull());
  return device.switches.now.clipboard;
};

test("whoever picks the proxy mode is told how to use the proxy, and can lock it", async () => {
  app.listen(localProxyPromptProvider, () => {});
  await app.read(ConfigOptions.lanSharingPassword.notifier).update("s@cret");
  await app.read(ConfigOptions.enableMixedPort.notifier).update(false);
  await app.read(ConfigOptions.serviceMode.notifier).update("proxy");
  await screen.findByText("Don't show again");
  expect(screen.queryByText("Copy link")).toBeNull();
  await tap("Turn on");
  expect(await copied("Full link")).toBe("socks://127.0.0.1:12334#Localhost only");

  await tap("Set password");
  await screen.findByText("••••••••");
  expect(await copied("Full link")).toBe("socks://korvane:s%40cret@127.0.0.1:12334#Localhost only");

  fireEvent.click(screen.getAllByRole("button", { name: "Edit" })[0] as HTMLElement);
  const field = screen.getByLabelText("Port");
  for (const [typed, isTaken] of [
    ["1023", false],
    ["65536", false],
    ["12338", false],
    ["65535", true],
    ["10a24", true],
  ] as const) {
    fireEvent.change(field, { target: { value: typed } });
    expect(screen.getByRole("button", { name: "Save" })).toHaveProperty("disabled", !isTaken);
  }
  await tap("Save");
  await waitFor(() => expect(app.read(ConfigOptions.mixedPort)).toBe(1024));

  fireEvent.click(screen.getAllByRole("button", { name: "Edit" })[1] as HTMLElement);
  await tap("Remove password");
  await screen.findByText("No password set");
  expect(app.read(ConfigOptions.lanSharingPassword)).toBe("s@cret");
});

test("in the VPN mode there is only the proxy for others, once it is shared", async () => {
  void app.read(dialogNotifierProvider).showLocalProxy();
  await tap("Turn on sharing");
  await screen.findByRole("button", { name: /Copy link/ });
  expect(app.read(ConfigOptions.allowConnectionFromLan)).toBe(true);
  expect(screen.queryByText("This device")).toBeNull();
});
