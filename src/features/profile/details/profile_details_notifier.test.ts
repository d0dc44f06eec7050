/*
 * Runs the notifier against a whole app on a test device, with a local HTTP server in the place of
 * a subscription. The tests share that app and steer it through module variables: `subscription`
 * is what the next download brings, and `isReady` holds the answer back. A test stores a profile,
 * opens it as the page would, edits through the notifier and then looks at what the repository has
 * stored. Profiles are deleted before each test, while `alerts` grows through the whole run.
 */
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { firstValueFrom } from "rxjs";
import { afterAll, beforeEach, expect, test, vi } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { answerForTest } from "../../../../testing/answer_for_test.ts";
import { startForTest } from "../../../../testing/start_for_test.ts";
import { valueOrThrow } from "../../../core/utils/result.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";
import { profileRepositoryProvider } from "../data/profile_repository.ts";
import { profileDetailsNotifierProvider } from "./profile_details_notifier.ts";

const device = createDevice();
/**
 * Not emptied between tests, so the test of a refusal, which expects exactly one alert, also
 * catches one that an earlier save raised.
 */
const alerts: unknown[] = [];

let subscription: object;
let isReady: Promise<unknown> = Promise.resolve();
const server = createServer(async (_, response) => {
  await isReady;
  response.end(JSON.stringify(subscription));
}).listen(0, "127.0.0.1");
/**
 * A function, because port 0 lets the system pick a free port, which is only known once the server
 * listens.
 */
const link = () => `http://127.0.0.1:${(server.address() as AddressInfo).port}/s`;

const app = await startForTest(device.connect());
await app.read(korvaneCoreServiceProvider).setup();
const profiles = await app.read(profileRepositoryProvider.future);
answerForTest(app, (alert) => void alerts.push(alert));
beforeEach(async () => {
  for (const { id } of valueOrThrow(await firstValueFrom(profiles.watchAll()))) await profiles.deleteById(id);
});
afterAll(async () => {
  server.close();
  app.dispose();
  await device.close();
});

const proxy = (tag: string, host = `${tag}.example`) => ({ type: "vless", tag, server: host, server_port: 443 });
const stored = async (id: string) => valueOrThrow(await profiles.getRawConfig(id));

/** Opens the profile's page, and gives the text that it shows for editing. */
async function open(id: string) {
  // The listener keeps the provider in use: with a `disposeDelay` of 0, the notifier and its
  // unsaved edits could go as soon as nobody listens.
  const provider = profileDetailsNotifierProvider(id);
  const close = app.listen(provider, () => {});
  // `build` returns before the configuration is there; each throw makes `waitFor` try again.
  const config = await vi.waitFor(() => {
    const { value } = app.read(provider).value?.config ?? {};
    if (!value) throw new Error("the configuration has not loaded yet");
    return value;
  });
  return { notifier: app.read(provider.notifier), config, state: () => app.read(provider).value, close };
}

test("a save takes nothing back that came since the page was opened, and keeps what it doesn't show", async () => {
  const [group, single, direct] = [
    { type: "selector", tag: "all", outbounds: ["a", "b"], default: "b" },
    { type: "urltest", tag: "single", outbounds: ["b"] },
    { type: "direct", tag: "direct" },
  ];
  const dns = { servers: ["1.1.1.1"] };
  subscription = { dns, outbounds: [group, single, proxy("a"), proxy("b"), proxy("c"), direct] };
  valueOrThrow(await profiles.upsertRemote(link(), { activate: true }));
  const [{ id } = { id: "" }] = valueOrThrow(await firstValueFrom(profiles.watchAll()));
  const { notifier, config, close } = await open(id);
  expect(JSON.parse(config.text)).toEqual({ outbounds: [proxy("a"), proxy("b"), proxy("c")], endpoints: [] });

  // An update arrives behind the open page: `a` has moved to another server and `d` is new.
  const updated = [proxy("a", "new.example"), proxy("b"), proxy("c"), proxy("d")];
  subscription = { dns, outbounds: [group, single, ...updated, direct] };
  valueOrThrow(await profiles.upsertRemote(link()));
  valueOrThrow(await profiles.setUserOverride(id, { enableFragment: true }));

  notifier.setUserOverride({ name: "Home" });
  expect(await notifier.save()).toBe(true);
  // Only the name was edited, so the configuration stays as the update brought it, and the
  // override chosen elsewhere is kept beside the name.
  expect(JSON.parse(await stored(id))).toEqual(subscription);
  expect(valueOrThrow(await profiles.getById(id))).toMatchObject({
    name: "Home",
    userOverride: { name: "Home", enableFragment: true },
  });

  // Against the page's text, `c` has a new server, `b` is gone and `e` is new. So `a`, typed with
  // its old server, keeps the updated one, and `d` stays though it isn't in the text. `all` loses
  // `b` and its default; `single`, whose only member was `b`, gets the three proxies that were
  // typed.
  notifier.setContent(JSON.stringify({ outbounds: [proxy("c", "mine.example"), proxy("a"), proxy("e")] }));
  expect(await notifier.save()).toBe(true);
  expect(JSON.parse(await stored(id))).toEqual({
    dns,
    outbounds: [
      { type: "selector", tag: "all", outbounds: ["a"] },
      { type: "urltest", tag: "single", outbounds: ["c", "a", "e"] },
      proxy("c", "mine.example"),
      proxy("a", "new.example"),
      proxy("e"),
      proxy("d"),
      direct,
    ],
    endpoints: [],
  });
  close();
});

test("a new name needs no check by the core, and doesn't wait for a slow update", async () => {
  subscription = { outbounds: [proxy("a"), proxy("b")] };
  valueOrThrow(await profiles.upsertRemote(link()));
  const [{ id } = { id: "" }] = valueOrThrow(await firstValueFrom(profiles.watchAll()));
  const { notifier, close } = await open(id);
  let answer = (_: unknown) => {};
  isReady = new Promise((resolve) => {
    answer = resolve;
  });
  const update = profiles.upsertRemote(link());
  notifier.setUserOverride({ name: "Renamed" });
  // Would hang here if the save waited for the update, which can't end before `answer` is called.
  expect(await notifier.save()).toBe(true);
  valueOrThrow(await profiles.setUserOverride(id, ({ userOverride }) => ({ ...userOverride, keepTags: ["b"] })));
  answer(undefined);
  valueOrThrow(await update);
  const userOverride = { name: "Renamed", keepTags: ["b"] };
  expect(valueOrThrow(await profiles.getById(id))).toMatchObject({ name: "Renamed", userOverride });

  // `keepTags` is part of the override and not of the text, so the rename is passed along for it
  // to follow.
  notifier.setContent(JSON.stringify({ outbounds: [proxy("a"), proxy("c")] }), { from: "b", to: "c" });
  expect(await notifier.save()).toBe(true);
  expect(valueOrThrow(await profiles.getById(id))?.userOverride).toMatchObject({ name: "Renamed", keepTags: ["c"] });
  close();
});

test("a refused configuration is explained, and nothing that was typed is lost", async () => {
  const content = JSON.stringify({ outbounds: [proxy("a")] });
  const id = valueOrThrow(await profiles.addLocal(content, { name: "Cabin" }));
  const { notifier, state, close } = await open(id);
  notifier.setContent('{"outbounds": []}');
  // Not awaited: the second save must be turned down while the first one runs, and the name typed
  // meanwhile must survive the failure.
  const saving = notifier.save();
  expect(await notifier.save()).toBe(false);
  notifier.setUserOverride({ name: "Away" });
  expect(await saving).toBe(false);
  // The title has the stored name, not `Away`, which was typed during the save.
  expect(alerts).toMatchObject([{ type: "Failed to update “Cabin”", message: expect.stringContaining("no server") }]);
  expect(state()).toMatchObject({
    profile: { userOverride: { name: "Away" } },
    config: { value: { text: '{"outbounds": []}' } },
  });
  expect(await stored(id)).toBe(content);
  close();
});

test("an encrypted configuration is never shown in the clear, nor stored so", async () => {
  const core = app.read(korvaneCoreServiceProvider);
  for (const mode of ["fields", "full"]) {
    const { content } = await core.configEncrypt(JSON.stringify({ outbounds: [proxy("a")] }), mode, "pw");
    const id = valueOrThrow(await profiles.addLocal(content));
    const { notifier, config, close } = await open(id);
    expect(config.text).not.toContain("a.example");
    notifier.setUserOverride({ name: "Home" });
    expect(await notifier.save()).toBe(true);
    // Compared as text: a new name alone must not rewrite the encrypted content.
    expect(await stored(id)).toBe(content);
    close();
  }
});
