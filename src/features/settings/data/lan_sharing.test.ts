/*
 * Runs lists of steps against a development device and checks what the core is then told about LAN
 * sharing and the local proxy's password. Each case begins with a new device and a started app,
 * and its steps run strictly one after another. The steps are functions because the tables are
 * built before beforeEach has set device, platform and app. A step that starts the app again
 * replaces the container in app, while device and platform stay, so only what was stored carries
 * over.
 */
import { rmSync } from "node:fs";
import { join } from "node:path";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { createDevice, type DevelopmentDevice } from "../../../../host/device/create_device.ts";
import { answerForTest } from "../../../../testing/answer_for_test.ts";
import { startForTest } from "../../../../testing/start_for_test.ts";
import type { Platform } from "../../../core/platform/platform.ts";
import type { PreferenceArea } from "../../../core/platform/preference_store.ts";
import type { ProviderContainer } from "../../../core/state/container.ts";
import { configOptionRepositoryProvider } from "./config_option_repository.ts";
import { ConfigOptions } from "./config_options.ts";

let device: DevelopmentDevice;
let platform: Platform;
let app: ProviderContainer;
beforeEach(async () => {
  device = createDevice();
  platform = device.connect();
  await start();
});
afterEach(() => device.close());

/** Whom the core lets in. */
async function sharing() {
  // Reads the built options instead of the stored preference, since SharingNotifier can answer
  // false while true is still stored, as when writing the false is refused.
  const options = (await app.read(ConfigOptions.singboxConfigOptions.future)).toJson();
  if (!options["allow-connection-from-lan"]) return "off";
  return options["lan-sharing-password"] ? "locked" : "open";
}

async function start() {
  // The container is new but the platform is the same, which makes this a restart. Later steps
  // look up app when they run and so reach the new container.
  app = await startForTest(platform);
  answerForTest(app, () => true);
  return sharing();
}

const turnOn = () => app.read(ConfigOptions.allowConnectionFromLan.notifier).update(true);
const setPassword = (password: string) => app.read(ConfigOptions.lanSharingPassword.notifier).update(password);
const lock = () => setPassword("hunter2");
const unlock = () => setPassword("");
const reset = () => app.read(configOptionRepositoryProvider).resetOptions();
/**
 * Takes effect in the cases through the start that follows, when the notifiers build from storage
 * again.
 */
const loseSecrets = () => rmSync(join(device.directory, "device.key"));
/**
 * Without the note, SharingNotifier has to fall back on isAppProxySecretLost to tell a lost
 * password from none.
 */
const asOlderVersion = () => platform.preferences.write("plain", "lan_sharing_locked", null);

/**
 * JSON.stringify drops an undefined password, so importing() leaves the key out, while
 * importing("") states that there is no password. The cases expect different results: off for the
 * first, open for the second.
 */
const importing =
  (password?: string, options: object = { "allow-connection-from-lan": true }) =>
  () => {
    const clipboard = JSON.stringify({ ...options, lan_sharing_password: password });
    device.switches.turn({ clipboard });
    return app.read(configOptionRepositoryProvider).importFromClipboard();
  };

/** The step, on a device that refuses to write into one area. */
const refusing = (refused: PreferenceArea, step: () => Promise<unknown>) => async () => {
  // The original write is taken before the spy replaces it, or passing on the other areas would
  // call the spy again without end.
  const { write } = platform.preferences;
  const spy = vi
    .spyOn(platform.preferences, "write")
    .mockImplementation((area, ...rest) => (area === refused ? Promise.reject(new Error("no")) : write(area, ...rest)));
  await step();
  spy.mockRestore();
};

// In the first case lock notes true before it stores the password. After the loss the note still
// says true but the password is empty, so SharingNotifier.build gives false. In "turned on again
// after the loss", update first notes false, and the same empty password then counts as none:
// open.
it.each<[string, (() => unknown)[], string]>([
  ["with a password that got lost", [lock, turnOn, loseSecrets, start], "off"],
  ["with a later password that got lost", [turnOn, lock, loseSecrets, start], "off"],
  ["that got a new password after the loss", [lock, turnOn, loseSecrets, start, lock], "off"],
  ["that can't be stored as off", [lock, turnOn, loseSecrets, refusing("plain", start)], "off"],
  ["turned on again after the loss", [lock, turnOn, loseSecrets, start, turnOn], "open"],
  ["that never had a password", [turnOn, loseSecrets, start], "open"],
  ["whose password was removed", [lock, turnOn, unlock, loseSecrets, start], "open"],
  ["set up anew after a reset", [lock, turnOn, reset, turnOn, loseSecrets, start], "open"],
  ["whose password was refused", [turnOn, refusing("protected", lock)], "open"],
  ["whose reset was refused", [lock, turnOn, refusing("plain", reset)], "locked"],
  ["of an older version, without a password", [turnOn, asOlderVersion, start, loseSecrets, start], "open"],
  ["of an older version, lost later", [lock, turnOn, asOlderVersion, start, loseSecrets, start], "off"],
  ["of an older version, lost before", [lock, turnOn, asOlderVersion, loseSecrets, start], "off"],
  ["imported with a password", [importing("hunter2")], "locked"],
  ["imported with a password that got lost", [importing("hunter2"), loseSecrets, start], "off"],
  ["imported with a password that was refused", [refusing("protected", importing("hunter2"))], "off"],
  ["imported as having no password", [importing("")], "open"],
  ["imported anonymously", [importing()], "off"],
  ["imported anonymously beside a password", [lock, importing()], "locked"],
])("sharing %s", async (_, steps, expected) => {
  for (const step of steps) await step();
  // The elements are evaluated in order, so the first is the state right after the steps and the
  // second the state after one more restart. Both must agree, or a result would hold only until
  // the app is closed.
  expect([await sharing(), await start()]).toEqual([expected, expected]);
});

const requirePassword = () => app.read(ConfigOptions.localProxyAuth.notifier).update(true);
const requiring = { "local-proxy-auth": true, "allow-connection-from-lan": true };

// The last column is the password expected at the end: undefined stands for a generated one, a
// text for exactly that one, and "" for none, with the requirement off.
it.each<[string, (() => unknown)[], string | undefined]>([
  ["when the user requires one", [requirePassword], undefined],
  ["after an anonymous import", [importing(undefined, requiring)], undefined],
  ["after an import without one", [lock, importing("", requiring)], undefined],
  ["after an import with its own", [lock, importing("imported", requiring)], "imported"],
  ["after a loss", [lock, requirePassword, loseSecrets, start], undefined],
  ["that was removed alone", [lock, requirePassword, unlock], undefined],
  ["that the device doesn't store", [refusing("protected", requirePassword)], undefined],
  ["after a reset", [lock, requirePassword, reset], ""],
  ["after an import that requires none", [lock, requirePassword, importing("", { "local-proxy-auth": false })], ""],
])("the local proxy never asks for a password that isn't there: %s", async (_, steps, expected) => {
  const told: unknown[] = [];
  // Listens anew before each step, because start replaces app and a listener on the former
  // container wouldn't hear the new one.
  const hear = () =>
    app.listen(ConfigOptions.singboxConfigOptions, (_, { value }) => {
      // While the options have no value yet, asks is undefined and nothing is recorded.
      const { "local-proxy-auth": asks, "lan-sharing-password": password } = value?.toJson() ?? {};
      if (asks) told.push(password);
    });
  for (const step of steps) {
    hear();
    await step();
  }
  // Waits until the last options are built before the records are checked.
  await sharing();
  const { lanSharingPassword, localProxyAuth } = ConfigOptions;
  expect(told).not.toContain("");
  // A generated password has two groups of four characters joined by a hyphen, so neither
  // "hunter2" nor "imported" can pass for one.
  expect([app.read(lanSharingPassword), app.read(localProxyAuth)]).toEqual([
    expected ?? expect.stringMatching(/^\w{4}-\w{4}$/),
    expected !== "",
  ]);
});
