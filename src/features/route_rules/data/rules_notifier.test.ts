import { create, fromBinary, type MessageInitShape, toBinary } from "@bufbuild/protobuf";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { createDevice, type DevelopmentDevice } from "../../../../host/device/create_device.ts";
import { startForTest } from "../../../../testing/start_for_test.ts";
import { stub } from "../../../../testing/stub.ts";
import { appDirectoriesProvider } from "../../../core/directories/app_directories_provider.ts";
import { english } from "../../../core/localization/translations.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import type { Platform } from "../../../core/platform/platform.ts";
import { type DialogNotifier, dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import { requireValue } from "../../../core/state/async_value.ts";
import type { ProviderContainer } from "../../../core/state/container.ts";
import {
  Outbound,
  Protocol,
  RouteRuleSchema,
  RuleSchema,
} from "../../../korvanecore/generated/config/route_rule_pb.ts";
import { configOptionRepositoryProvider } from "../../settings/data/config_option_repository.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { rulesExchangeProvider } from "../notifier/rules_exchange.ts";
import { rulesNotifierProvider } from "./rules_notifier.ts";

let device: DevelopmentDevice;
let platform: Platform;
let app: ProviderContainer;
let path: string;
let toasts: string[];
const confirm = vi.fn(async () => true);
beforeEach(async () => {
  device = createDevice();
  platform = device.connect();
  const dialogs = { showConfirmation: confirm } as Partial<DialogNotifier> as DialogNotifier;
  app = await startForTest(platform, [stub(dialogNotifierProvider, () => dialogs)]);
  path = `${requireValue(app.read(appDirectoriesProvider)).baseDir}/route_rule.proto`;
  toasts = [];
  app.read(inAppNotificationControllerProvider).toasts.subscribe(({ message }) => toasts.push(message));
});
afterEach(() => device.close());

const notifier = () => app.read(rulesNotifierProvider.notifier);
const rule = (init: MessageInitShape<typeof RuleSchema>) => create(RuleSchema, init);

/** "+" before the rules that are on. */
const brief = (rules: readonly { name?: string | undefined; enabled?: boolean | undefined }[]) =>
  rules.map(({ name = "", enabled }) => (enabled ? "+" : "") + name.replace("builtin:", "")).join(" ");
const shown = async () => brief(await app.read(rulesNotifierProvider.future));
const stored = async () => fromBinary(RouteRuleSchema, await platform.files.read(path)).rules;
const store = (rules: MessageInitShape<typeof RuleSchema>[]) =>
  platform.files.write(path, toBinary(RouteRuleSchema, create(RouteRuleSchema, { rules })));

it("loses no rule and no change when the user is quick, and stores them in their order", async () => {
  expect(await shown()).toBe("+bypassLan systemDirect blockAds");
  await Promise.all([
    notifier().addRule(rule({ name: "A" })),
    notifier().addRule(rule({ name: "B" })),
    notifier().duplicateRule(1),
    notifier().reorder(0, 5),
    notifier().updateEnabled(false, 0),
    notifier().duplicateRule(2, "Bypass LAN"),
    notifier().deleteRule(1),
  ]);
  expect(await shown()).toBe("A +bypassLan Bypass LAN systemDirect blockAds +B");
  expect(brief(await stored())).toBe(await shown());
  expect((await stored()).map(({ listOrder }) => listOrder)).toEqual([0, 1, 2, 3, 4, 5]);
});

it("has each built-in rule once and as it is defined, where the user put it and as they left it", async () => {
  await store([
    { name: "A", enabled: true },
    { name: "builtin:blockAds", enabled: true, outbound: Outbound.direct },
    { name: "builtin:appleDirect", enabled: true },
    { name: "builtin:bypassRegion", enabled: false },
    { name: "builtin:blockAds", enabled: false },
  ]);
  expect(await shown()).toBe("+bypassLan +A +blockAds systemDirect");
  expect((await app.read(rulesNotifierProvider.future))[2]).toMatchObject({ outbound: Outbound.block, listOrder: 2 });
});

it("follows the region", async () => {
  app.listen(rulesNotifierProvider, () => {});
  await shown();
  const move = (region: "ir" | "other") => app.read(ConfigOptions.region.notifier).update(region);
  await move("ir");
  await vi.waitFor(async () => expect(brief(await stored())).toBe("+bypassLan systemDirect blockAds +bypassRegion"));
  await notifier().addRule(rule({ name: "A" }));
  await move("other");
  await vi.waitFor(async () => expect(brief(await stored())).toBe("+A +bypassLan systemDirect blockAds"));
  await move("ir");
  await vi.waitFor(async () => expect(await shown()).toBe("+bypassRegion +A +bypassLan systemDirect blockAds"));
});

it.each([[[255, 255]], [[]]])("leaves a damaged rule file alone until the user resets it: %j", async (bytes) => {
  await platform.files.write(path, new Uint8Array(bytes));
  app.listen(rulesNotifierProvider, () => {});
  const options = await app.read(configOptionRepositoryProvider).fullOptionsOverrided(null);
  expect(options.ok || options.failure.present(english)).toEqual({
    type: "The routing rules can’t be read",
    message: "Settings › Routing › Reset to default rules",
  });
  await expect(notifier().addRule(rule({ name: "A" }))).rejects.toThrow();
  await app.read(ConfigOptions.region.notifier).update("ir");
  expect([...(await platform.files.read(path))]).toEqual(bytes);

  await notifier().resetRules();
  expect(await shown()).toBe("+bypassLan systemDirect blockAds +bypassRegion");
  expect(await platform.files.info(path)).toBeNull();
});

it("brings back every rule from a link and from a file", async () => {
  app.listen(rulesNotifierProvider, () => {});
  const full = rule({
    name: 'ü+"\\/?',
    protocols: [Protocol.quic, Protocol.tls],
    domains: ["a.example"],
    proxyFilter: "",
  });
  await notifier().addRule(full);
  const before = await stored();
  const exchange = app.read(rulesExchangeProvider);
  await exchange.exportJsonToClipboard();
  await exchange.saveRulesAsJsonFile();

  const ways = [
    () => exchange.importRulesFromClipboard(),
    () => exchange.importRulesFromJsonFile(),
    () =>
      exchange.importRulesFromDeepLink(
        new URL(device.switches.now.clipboard ?? "").searchParams.get("routeRule") ?? "",
      ),
  ];
  device.user.picks(device.recorded.savedFiles);
  for (const bringBack of ways) {
    await notifier().resetRules();
    expect(await bringBack()).toBe(true);
    expect(await stored()).toEqual(before);
  }
  expect(toasts).toEqual(["Copied to clipboard", "JSON file created", "Imported", "Imported", "Imported"]);
});

it("writes the text and the link that other copies of the app read", async () => {
  await store([{ name: "A?>", enabled: false, outbound: Outbound.proxy, protocols: [Protocol.quic, Protocol.tls] }]);
  app.listen(rulesNotifierProvider, () => {});
  for (let builtin = 0; builtin < 3; builtin++) await notifier().deleteRule(0);
  await app.read(rulesExchangeProvider).saveRulesAsJsonFile();
  await app.read(rulesExchangeProvider).exportJsonToClipboard();

  const [file] = device.recorded.savedFiles;
  expect([file?.name, new TextDecoder().decode(file?.content), device.switches.now.clipboard]).toEqual([
    "route_rules.json",
    '{"1":[{"1":0,"2":false,"3":"A?>","4":0,"12":[2,0]}]}',
    "korvane:///settings/routing-options?routeRule=IntcIjFcIjpbe1wiMVwiOjAsXCIyXCI6ZmFsc2UsXCIzXCI6XCJBPz5cIixcIjRcIjowLFwiMTJcIjpbMiwwXX1dfSI%3D",
  ]);
});

it("takes over a whole list, also with rules that this version can't carry out", async () => {
  const text = `{"1":[
    {"2":true,"3":"later","4":9,"9":"7","12":[6,1]},
    {"2":true,"3":"unreadable","18":["*.google.com"]},
    {"2":true,"3":"sound","4":3,"18":["^ads"]}
  ]}`;
  app.listen(rulesNotifierProvider, () => {});
  expect(await app.read(rulesExchangeProvider).importRulesFromDeepLink(btoa(JSON.stringify(text)))).toBe(true);
  expect(await shown()).toBe("+bypassLan systemDirect blockAds +later unreadable +sound");
  const [later, unreadable] = (await stored()).slice(3);
  expect(later).toEqual(rule({ listOrder: 3, enabled: true, name: "later", protocols: [Protocol.tls, Protocol.http] }));
  expect(unreadable?.domainRegexes).toEqual(["*.google.com"]);
});

it.each([
  "{}",
  "[]",
  '{"1":[]}',
  '{"1":[{"3":1}]}',
  '{"1":[{"2":true,"4":3,"domain":["ads.example"]}]}', // without its condition it would block everything
  '{"1":[{"4":"block"}]}',
])("keeps the user's rules when the text of an import is no use: %s", async (text) => {
  await notifier().addRule(rule({ name: "A" }));
  const exchange = app.read(rulesExchangeProvider);
  expect(await exchange.importRulesFromDeepLink(btoa(JSON.stringify(text)))).toBe(false);
  expect(await exchange.importRulesFromDeepLink(btoa(text))).toBe(false);
  confirm.mockResolvedValueOnce(false);
  expect(await exchange.importRulesFromDeepLink("")).toBe(false);
  expect([brief(await stored()), toasts]).toEqual([
    "+A +bypassLan systemDirect blockAds",
    ["Failed to import", "Failed to import"],
  ]);
});
