/*
 * Exercises the export, import and reset of the shared options against a development device. A
 * fresh device and app are made before each test, with the dialogs replaced by two mocks and the
 * toast messages gathered in a list. The tests change options through their notifiers, pass JSON
 * through the device's clipboard or files, and then compare option values, toasts and logged
 * warnings.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { createDevice, type DevelopmentDevice } from "../../../../host/device/create_device.ts";
import { startForTest } from "../../../../testing/start_for_test.ts";
import { stub } from "../../../../testing/stub.ts";
import { logRing } from "../../../core/logger/log_ring.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import { type DialogNotifier, dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import type { ProviderContainer } from "../../../core/state/container.ts";
import { traceSessionProvider } from "../../log/data/trace_session_notifier.ts";
import type { AnyConfigOption } from "./config_option.ts";
import { type ConfigOptionRepository, configOptionRepositoryProvider } from "./config_option_repository.ts";
import { ConfigOptions } from "./config_options.ts";
import { sharedOptions } from "./options_file.ts";

let device: DevelopmentDevice;
let app: ProviderContainer;
let repository: ConfigOptionRepository;
let toasts: string[];
/**
 * A test that wants a refusal sets it for itself, and the reset in `beforeEach` drops it again.
 */
const confirm = vi.fn(async () => true);
const askTerms = vi.fn<DialogNotifier["askChainConsent"]>();
beforeEach(async () => {
  device = createDevice();
  const dialogs = { showConfirmation: confirm, askChainConsent: askTerms } as Partial<DialogNotifier> as DialogNotifier;
  app = await startForTest(device.connect(), [stub(dialogNotifierProvider, () => dialogs)]);
  repository = app.read(configOptionRepositoryProvider);
  toasts = [];
  app.read(inAppNotificationControllerProvider).toasts.subscribe(({ message }) => toasts.push(message));
  // The mocks and the log ring live as long as the module, unlike the device and the app, so calls
  // and warnings of an earlier test would be counted in the next one.
  confirm.mockReset();
  askTerms.mockReset();
  logRing.clear();
});
afterEach(() => device.close());

/**
 * The values come in the fixed order of `sharedOptions`, so two snapshots can be compared as plain
 * arrays.
 */
const read = () => sharedOptions.map((option) => app.read(option));

it("brings back every option of an export after a reset", async () => {
  await app.read(ConfigOptions.serviceMode.notifier).update("proxy");
  await app.read(ConfigOptions.excludedRanges.notifier).update(["10.0.0.0/8", "::1"]);
  await app.read(ConfigOptions.fragmentSize.notifier).update({ min: 5, max: 6 });
  await app.read(ConfigOptions.lanSharingPassword.notifier).update("hunter2");
  const before = read();
  const trace = app.read(traceSessionProvider.notifier);
  await trace.start(); // raises the log level for a while
  // Both exports are made while the trace runs, so the comparison with `before` also shows that
  // the raised log level does not get into the file.
  await repository.exportToFile(false);
  await repository.exportToClipboard(true);
  await trace.stop();
  // The anonymous text must hold neither the range and password set above nor the keys of options
  // that are not to be passed on.
  expect(device.switches.now.clipboard).not.toMatch(/10\.0\.0\.0|hunter2|1\.1\.1\.1|kill-switch|app-proxy/);

  await repository.resetOptions();
  expect(app.read(ConfigOptions.serviceMode)).toBe("tun");
  // This option was untouched at the export, so the file has null for it. The import must undo
  // this change by going back to the default, not skip the option.
  await app.read(ConfigOptions.blockQuic.notifier).update(false);
  device.user.picks(device.recorded.savedFiles);
  expect(await repository.importFromFile()).toBe(true);
  expect(read()).toEqual(before);
  // The default of the direct DNS address follows the region. If the export had written the
  // default's value in place of null, the import would have pinned it and this change of region
  // would not show.
  await app.read(ConfigOptions.region.notifier).update("cn");
  expect(app.read(ConfigOptions.directDnsAddress)).toBe("udp://223.5.5.5"); // a default is still one
  expect(toasts).toEqual(["JSON file created", "Copied to clipboard", "Imported"]);
});

it("takes over what can be used, and leaves the kill switch and all else alone", async () => {
  await app.read(ConfigOptions.killSwitch.notifier).update(true);
  await app.read(ConfigOptions.lanSharingPassword.notifier).update("hunter2");
  // One value of each kind: 80 is refused as a port, 2000 is taken, "router" is no mode on offer,
  // and the last two keys are not among the shared options. Those two are passed over without a
  // warning, as only shared options are looked up in the JSON.
  const json = { "mixed-port": 80, "lan-sharing-port": 2000, "service-mode": "router", "kill-switch": false, more: 1 };
  device.switches.turn({ clipboard: JSON.stringify(json) });
  expect(await repository.importFromClipboard()).toBe(true);
  const { mixedPort, lanSharingPort, serviceMode, killSwitch, lanSharingPassword } = ConfigOptions;
  const options: AnyConfigOption[] = [mixedPort, lanSharingPort, serviceMode, killSwitch, lanSharingPassword];
  expect(options.map((option) => app.read(option))).toEqual([12334, 2000, "tun", true, "hunter2"]);
  expect(logRing.view("app", "WARNING", "left out").map(({ message }) => message)).toEqual([
    "left out the imported option [service-mode]",
    "left out the imported option [mixed-port]",
  ]);
});

const toSecurity = { "chain-status": "extraSecurity", "extra-security-mode": "psiphon" };

// Each row has the imported JSON, the engine whose terms are asked for, the user's answer, and the
// four hop options afterwards. A refusal leaves out the whole hop, its region too. In the third
// row null puts the unblocker back to its default engine, psiphon, so those terms are needed. In
// the last the chain goes off, so psiphon is stored without a question.
it.each([
  [toSecurity, "psiphon", true, "extraSecurity psiphon warp auto"],
  [toSecurity, "psiphon", false, "unblocker warp warp auto"],
  [{ "unblocker-mode": null, "unblocker-psiphon-region": "japan" }, "psiphon", false, "unblocker warp warp auto"],
  [{ "chain-status": "extraSecurity" }, "warp", true, "extraSecurity warp warp auto"],
  [{ "chain-status": null, "unblocker-mode": "psiphon" }, null, false, "off warp psiphon auto"],
])("imports the hop of %o only with the terms of %s: %s", async (json, engine, isAccepted, expected) => {
  const { chainStatus, extraSecurityMode, unblockerMode, unblockerPsiphonRegion, mixedPort } = ConfigOptions;
  await app.read(unblockerMode.notifier).update("warp");
  await app.read(chainStatus.notifier).update("unblocker");
  askTerms.mockResolvedValue(isAccepted);
  // The port comes along to show that refused terms hold back the hop alone, not the rest of the
  // import.
  device.switches.turn({ clipboard: JSON.stringify({ ...json, "mixed-port": 2000 }) });
  expect(await repository.importFromClipboard()).toBe(true);
  expect(askTerms.mock.calls).toEqual(engine ? [[engine]] : []);
  const hop: AnyConfigOption[] = [chainStatus, extraSecurityMode, unblockerMode, unblockerPsiphonRegion];
  expect([hop.map((option) => app.read(option)).join(" "), app.read(mixedPort)]).toEqual([expected, 2000]);
  device.switches.turn({ clipboard: JSON.stringify(json) });
  expect(await repository.importFromClipboard()).toBe(isAccepted || !engine); // nothing else was in it
});

// Each text ends in an empty list of options for another reason: no text, no JSON, an array, an
// unknown key, and a port that is not valid.
it.each(["", "hunter2", "[1]", '{"more":1}', '{"mixed-port":80}'])(
  "asks nothing when there is nothing to import: %s",
  async (clipboard) => {
    device.switches.turn({ clipboard });
    expect(await repository.importFromClipboard()).toBe(false);
    expect([confirm.mock.calls.length, toasts]).toEqual([0, ["Failed to import"]]);
  },
);

it("changes and shows nothing when the user changes their mind", async () => {
  // Backing out is not a failure, so each of the four calls gives false without even a "Failed to
  // import".
  device.switches.turn({ clipboard: '{"mixed-port":2000}', userAgrees: false });
  confirm.mockResolvedValue(false);
  const results = [
    repository.exportToFile(true),
    repository.importFromFile(),
    repository.importFromClipboard(),
    repository.resetOptions(),
  ];
  expect([await Promise.all(results), app.read(ConfigOptions.mixedPort), toasts]).toEqual([
    [false, false, false, false],
    12334,
    [],
  ]);
});
