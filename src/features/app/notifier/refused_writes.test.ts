import { create } from "@bufbuild/protobuf";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { createDevice, type DevelopmentDevice } from "../../../../host/device/create_device.ts";
import { startForTest } from "../../../../testing/start_for_test.ts";
import { stub } from "../../../../testing/stub.ts";
import { dbProvider } from "../../../core/db/db_provider.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import { refusedWriteNoticeProvider } from "../../../core/notification/refused_write_notice.ts";
import type { Platform } from "../../../core/platform/platform.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import type { ProviderContainer } from "../../../core/state/container.ts";
import { RuleSchema } from "../../../korvanecore/generated/config/route_rule_pb.ts";
import { appBasedRoutingProvider } from "../../app_based_routing/notifier/app_based_routing.ts";
import { appListProvider } from "../../app_based_routing/notifier/app_list.ts";
import { setKillSwitchWith } from "../../kill_switch/notifier/set_kill_switch.ts";
import { logOut } from "../../larkfell_auth/notifier/account.ts";
import { traceSessionProvider } from "../../log/data/trace_session_notifier.ts";
import { rulesNotifierProvider } from "../../route_rules/data/rules_notifier.ts";
import { rulesExchangeProvider } from "../../route_rules/notifier/rules_exchange.ts";
import { configOptionRepositoryProvider } from "../../settings/data/config_option_repository.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";

let device: DevelopmentDevice;
let platform: Platform;
let app: ProviderContainer;
let toasts: string[];
const agree = async () => true;
beforeEach(async () => {
  device = createDevice();
  device.installedApps.text = "org.chat Chat";
  platform = device.connect();
  await platform.preferences.write("plain", "larkfell_logged_in", true);
  await platform.preferences.write("protected", "larkfell_portal_token", "hunter2");
  const dialogs = { showConfirmation: agree, _show: agree };
  app = await startForTest(platform, [stub(dialogNotifierProvider, () => dialogs)]);
  app.read(refusedWriteNoticeProvider);
  app.listen(rulesNotifierProvider, () => {});
  await app.read(dbProvider).open();
  toasts = [];
  app.read(inAppNotificationControllerProvider).toasts.subscribe(({ message }) => toasts.push(message));
});
afterEach(async () => {
  app.dispose();
  await device.close();
});

const refuse = () => Promise.reject(new Error("the disk is full"));

function fillDisk() {
  vi.spyOn(platform.preferences, "write").mockImplementation(refuse);
  vi.spyOn(platform.files, "write").mockImplementation(refuse);
  const { execute } = platform.database;
  vi.spyOn(platform.database, "execute").mockImplementation((connection, statements) =>
    statements.every(({ sql }) => sql.startsWith("select"))
      ? execute.call(platform.database, connection, statements)
      : refuse(),
  );
}

const shown = async () => [
  await app.read(rulesNotifierProvider.future),
  await app.read(appListProvider("exclude").future),
  app.read(Preferences.loggedIn),
  app.read(ConfigOptions.killSwitch),
  app.read(traceSessionProvider),
];
const rules = () => app.read(rulesNotifierProvider.notifier);
const options = () => app.read(configOptionRepositoryProvider);
const notSaved = ["Could not save the file"];

it.each<[string, () => Promise<unknown>, string[]]>([
  ["a new rule", () => rules().addRule(create(RuleSchema, { name: "A" })), notSaved],
  ["two switches of rules", () => Promise.all([0, 1].map((at) => rules().updateEnabled(at > 0, at))), notSaved],
  ["a ticked app", () => app.read(appListProvider("exclude").notifier).updatePkg("org.chat"), notSaved],
  ["the log-out", () => logOut(app), notSaved],
  ["the kill switch", () => setKillSwitchWith(app, true), notSaved],
  ["the start of a trace session", () => app.read(traceSessionProvider.notifier).start(), notSaved],
  ["a reset of all options", () => options().resetOptions(), notSaved],
  [
    "an import of options",
    () => {
      device.switches.turn({ clipboard: '{"mixed-port":2080}' });
      return options().importFromClipboard();
    },
    ["Failed to import"],
  ],
  [
    "an import of rules",
    () => app.read(rulesExchangeProvider).importRulesFromDeepLink(btoa(JSON.stringify('{"1":[{"3":"A"}]}'))),
    ["Failed to import"],
  ],
  [
    "what the app writes for itself",
    async () => {
      app.listen(appBasedRoutingProvider, () => {});
      await app.read(appBasedRoutingProvider.future);
      await app.read(ConfigOptions.singboxConfigOptions.future);
      await app.read(Preferences.startedByUser.notifier).update(true);
    },
    [],
  ],
])("a full disk refuses %s: nothing shows as done, and no more is said than needed", async (_, act, told) => {
  const before = await shown();
  fillDisk();
  await act();
  expect([await shown(), toasts]).toEqual([before, told]);
});

it("keeps the user logged in as long as the device keeps their token", async () => {
  const { write } = platform.preferences;
  vi.spyOn(platform.preferences, "write").mockImplementation((area, ...rest) =>
    area === "protected" ? refuse() : write(area, ...rest),
  );
  await logOut(app);
  expect([app.read(Preferences.loggedIn), toasts]).toEqual([true, notSaved]);
});
