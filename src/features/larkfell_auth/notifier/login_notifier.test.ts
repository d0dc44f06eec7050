import { firstValueFrom } from "rxjs";
import { afterEach, beforeEach, expect, test } from "vitest";
import { createDevice, type DevelopmentDevice } from "../../../../host/device/create_device.ts";
import { answerForTest } from "../../../../testing/answer_for_test.ts";
import { startForTest } from "../../../../testing/start_for_test.ts";
import { appDirectoriesProvider } from "../../../core/directories/app_directories_provider.ts";
import { english } from "../../../core/localization/translations.ts";
import { ErrorPresenter } from "../../../core/model/error_presenter.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import type { ProviderContainer } from "../../../core/state/container.ts";
import { valueOrThrow } from "../../../core/utils/result.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";
import { profileRepositoryProvider } from "../../profile/data/profile_repository.ts";
import { loginNotifierProvider } from "./login_notifier.ts";

let device: DevelopmentDevice;
let app: ProviderContainer;
beforeEach(async () => {
  device = createDevice();
  app = await startForTest(device.connect());
  await app.read(korvaneCoreServiceProvider).setup();
});
afterEach(async () => {
  app.dispose();
  await device.close();
});

/** What the page says when the user can't get in. */
async function signIn(email: string, password: string) {
  const leave = app.listen(loginNotifierProvider, () => {});
  const login = app.read(loginNotifierProvider.notifier);
  await login.submit(email, password);
  const { error } = login.state;
  leave();
  return error && ErrorPresenter.presentShortError(english, error);
}

async function profiles() {
  const repository = await app.read(profileRepositoryProvider.future);
  const all = valueOrThrow(await firstValueFrom(repository.watchAll({ sort: "name" })));
  return all.map(({ name, active }) => (active ? `${name}, active` : name));
}

test.for([
  [" ", "larkfell", "メールとパスワードを入力してください / 请输入邮箱和密码"],
  ["mina@larkfell.example", "larkfell ", "The email or password provided is incorrect."],
  ["cut@larkfell.example", "larkfell", "Connection cut, possibly filtered"],
  ["page@larkfell.example", "larkfell", "ログインに失敗しました / 登录失败 (HTTP 502)"],
] as const)("%j with %j: %s", async ([email, password, message]) => {
  expect(await signIn(email, password)).toBe(message);
  expect(app.read(Preferences.loggedIn)).toBe(false);
  expect(await profiles()).toEqual([]);
});

test("whoever signs in can connect with the best plan at once", async () => {
  expect(await signIn(" mina@larkfell.example", "larkfell")).toBeUndefined();
  expect(app.read(Preferences.loggedIn)).toBe(true);
  expect(app.read(Preferences.portalEmail)).toBe("mina@larkfell.example");
  expect(await profiles()).toEqual(["Aurora Plus, active", "Aurora Mini"]);
});

test("a damaged rule file is reset on the way in, but only if the user agrees", async () => {
  const { files } = device.connect();
  const path = `${(await app.read(appDirectoriesProvider.future)).baseDir}/route_rule.proto`;
  await files.write(path, new Uint8Array([255, 255]));
  const answers = [false, true];
  answerForTest(app, () => answers.shift());

  expect(await signIn("mina@larkfell.example", "larkfell")).toBe("The routing rules can’t be read");
  expect([...(await files.read(path))]).toEqual([255, 255]);
  expect(await signIn("mina@larkfell.example", "larkfell")).toBeUndefined();
  expect(app.read(Preferences.loggedIn)).toBe(true);
});
