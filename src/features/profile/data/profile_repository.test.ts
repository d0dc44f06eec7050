/*
 * Runs the profile repository end to end: a local HTTP server plays the subscription server, an
 * app on a created device downloads from it, and the tests compare the rows and files that result.
 * A test fills `answers`, from which the server takes its replies, calls the repository, and reads
 * back through `list`, `config` and `files`. Most tests share one app, so its rows are deleted
 * before each test, and no temporary file may be left after it. Restarts are played by connecting
 * a further app to the same device.
 */
import { readdirSync } from "node:fs";
import { createServer, type IncomingMessage } from "node:http";
import type { AddressInfo } from "node:net";
import { sql } from "kysely";
import { firstValueFrom, Subject } from "rxjs";
import { afterAll, afterEach, beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { startForTest } from "../../../../testing/start_for_test.ts";
import { dbProvider } from "../../../core/db/db_provider.ts";
import type { ProfileEntriesCompanion } from "../../../core/db/tables.ts";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import type { ProviderContainer } from "../../../core/state/container.ts";
import { failure, valueOrThrow } from "../../../core/utils/result.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";
import { withBasicAuth } from "../credentials/link_credentials.ts";
import { ovpnJsonWithCredentials, ovpnUsername } from "../credentials/ovpn_endpoints.ts";
import type { DuplicateProfileChoice } from "../model/duplicate_profile_choice.ts";
import type { ProfileEntity } from "../model/profile_entity.ts";
import { ProfileCancelByUserFailure, ProfileNotFoundFailure } from "../model/profile_failure.ts";
import type { UserOverride } from "../model/user_override.ts";
import { activeProfileProvider, hasAnyProfileProvider, readActiveProfile } from "./active_profile.ts";
import { profileDataSourceProvider } from "./profile_dao.ts";
import { profileLockProvider } from "./profile_lock_provider.ts";
import { profilePathResolverProvider } from "./profile_path_resolver.ts";
import { profileRepositoryProvider } from "./profile_repository.ts";
import { isServerless } from "./serverless.ts";

/**
 * What the server replies with. Omitted fields fall back to status 200 and a body with a single
 * proxy, A on a.example.
 */
interface Answer {
  readonly status?: number;
  readonly headers?: Record<string, string>;
  readonly body?: string;
}

const device = createDevice();

/** The subscription server; it gives the next answer, and the last one for ever. */
let answers: ((request: IncomingMessage) => Answer | Promise<Answer>)[];
/**
 * Answers are functions so that a test can look at the request, or change profiles while the
 * download still waits for its reply.
 */
const server = createServer(async (request, response) => {
  // The last answer stays in the array: with three of them, the first two requests take one each,
  // and the third and all later ones share the last.
  const next = answers.length > 1 ? answers.shift() : answers[0];
  const { status = 200, headers, body = "vless://id@a.example:443#A" } = (await next?.(request)) ?? {};
  response.writeHead(status, headers).end(body);
}).listen(0, "127.0.0.1");
/**
 * Port 0 lets the system choose a free port, so the address can be read only once the server
 * listens.
 */
const host = () => `127.0.0.1:${(server.address() as AddressInfo).port}`;

const app = await startForTest(device.connect());
await app.read(korvaneCoreServiceProvider).setup();
const profiles = await app.read(profileRepositoryProvider.future);
beforeEach(async () => {
  answers = [() => ({})];
  const rows = await app.read(dbProvider).selectFrom("profileEntries").select("id").execute(); // damaged ones, too
  for (const { id } of rows) await profiles.deleteById(id);
});
afterEach(async () => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  // Some files are discarded after the repository's call has returned, hence the poll. The text
  // matches both `<id>.tmp.json` and `<id>.former.tmp.json`.
  await expect.poll(() => files().filter((name) => name.includes("tmp"))).toEqual([]);
});
afterAll(async () => {
  server.close();
  app.dispose();
  await device.close();
});

/**
 * The active profile comes first, ahead of the order by name.
 */
const list = async () => valueOrThrow(await firstValueFrom(profiles.watchAll({ sort: "name" })));
const config = async (id = "") => valueOrThrow(await profiles.getRawConfig(id));
/**
 * Reads the real folder, so that a leftover file shows even if no row knows it. The folder's own
 * entry doesn't match, because no slash follows its name.
 */
const files = () =>
  readdirSync(device.directory, { recursive: true })
    .map(String)
    .filter((name) => name.includes("configs/"));

// The first request fails with 503, the second try gets an encoded list that contains a further
// link, and the third request fetches that link.
test("a pasted link becomes the active profile that everybody sees", async () => {
  const seen: unknown[] = [];
  app.listen(activeProfileProvider, (_, { value }) => seen.push(value?.name));
  app.listen(hasAnyProfileProvider, (_, { value }) => seen.push(value));
  const inner = `http://${host()}/more`;
  const asked: unknown[] = [];
  answers = [
    () => ({ status: 503 }),
    ({ headers }) => {
      asked.push(headers["user-agent"], headers["x-hwid"]);
      // The inner link stands between A and B, so its proxy C has to end up between them: a, c, b.
      const body = btoa(`#profile-title: Home\nvless://id@a.example:443#A\n${inner}\ntrojan://pw@b.example:443#B`);
      return { headers: { "subscription-userinfo": "upload=1; download=2; total=3; expire=0", "keep-top": "9" }, body };
    },
    () => ({ body: "ss://YWVzLTEyOC1nY206cHc@c.example:8388#C" }),
  ];
  // The wait before the second try.
  vi.useFakeTimers({ toFake: ["setInterval", "clearInterval"] });
  // Only the interval functions are faked. This `setTimeout` is real and moves the fake clock in a
  // later turn, when the code that called `onRetry` has gone on to its wait.
  const onRetry = vi.fn(() => void setTimeout(() => vi.advanceTimersByTime(1000)));
  const validate = vi.spyOn(app.read(korvaneCoreServiceProvider), "validateConfigByPath");
  valueOrThrow(await profiles.upsertRemote(`http://${host()}/s`, { activate: true, onRetry }));

  const [profile] = await list();
  expect(onRetry).toHaveBeenCalledWith(expect.objectContaining({ problem: "serverError", statusCode: 503 }), 2, 2);
  expect(asked).toEqual([expect.stringContaining("Korvane"), expect.stringMatching(/^[\da-f]{32}$/)]);
  // The fourth argument holds the options that the core validates with; the header's text "9" has
  // become a number there.
  expect(validate.mock.lastCall?.[3]?.options?.toJson()).toMatchObject({ "keep-top": 9 });
  expect(profile).toMatchObject({ name: "Home", active: true, subInfo: { upload: 1, download: 2, total: 3 } });
  expect((await config(profile?.id)).match(/\w\.example/g)).toEqual(["a.example", "c.example", "b.example"]);
  // Both listeners push into one array, in no promised order, and may be called after the upsert
  // has ended.
  await expect.poll(() => seen).toEqual(expect.arrayContaining(["Home", true]));
});

test("content that is no subscription changes nothing", async () => {
  const link = `http://${host()}/s`;
  valueOrThrow(await profiles.upsertRemote(link));
  const before = await list();
  const stored = await config(before[0]?.id);
  // The body has 5 + 7 + 6 = 18 characters, which is the size reported below. The title in the
  // headers must not rename the profile, since the whole content is refused.
  answers = [() => ({ headers: { "content-type": "text/html", "profile-title": "No" }, body: "<div>Sign in</div>" })];
  const refused = { name: "ProfileFailure.invalidConfig", received: { kind: "html", size: 18 } };
  expect(await profiles.upsertRemote(link)).toMatchObject({ failure: refused });
  // Another link takes the path of a new profile instead of an update, so a file of its own would
  // be left behind if the failed add didn't discard it.
  expect(await profiles.upsertRemote(`${link}2`)).toMatchObject({ ok: false });
  expect(await profiles.addLocal("nonsense")).toMatchObject({ failure: { received: { text: "nonsense" } } });
  expect(await list()).toEqual(before);
  expect(await config(before[0]?.id)).toBe(stored);
  expect(files()).toHaveLength(1);
});

test("a link is stored with its password once that was right", async () => {
  const link = `http://${host()}/s#Home`;
  // The password consists largely of characters with a meaning in links. The server must receive
  // it as it is, while the stored link has to escape it.
  const right = `Basic ${btoa("me:p@s:/#%")}`;
  valueOrThrow(await profiles.upsertRemote(link));
  answers = [
    ({ headers }) =>
      headers.authorization === right ? {} : { status: 401, headers: { "www-authenticate": 'Basic realm="s"' } },
  ];
  const [{ id: profileId } = { id: "" }] = await list();
  // The id is needed because user and password count when links are compared: the link with them
  // would not find the profile that was stored without them.
  const signIn = (password: string) =>
    profiles.upsertRemote(withBasicAuth(link, { username: "me", password }), { profileId });
  // The download fails before the row is edited, so the wrong password never reaches the stored
  // link.
  expect(await signIn("wrong")).toMatchObject({ failure: { problem: "authRequired" } });
  expect(await list()).toMatchObject([{ id: profileId, url: link }]);
  valueOrThrow(await signIn("p@s:/#%"));
  expect(await list()).toMatchObject([{ id: profileId, url: link.replace("//", "//me:p%40s%3A%2F%23%25@") }]);
});

// Scheme and host are compared without regard to case, and an international host in its encoded
// form. Token and password keep their case, and a written-out port or a dot in the path makes
// another link, although a browser would treat the two as one address.
test.each([
  ["https://bücher.example/s", "https://xn--bcher-kva.example/s", 1],
  ["https://a.example/s?token=Ab", "HTTPS://A.example/s?token=Ab", 1],
  ["https://a.example/s?token=Ab", "https://a.example/s?token=aB", 2],
  ["https://me:Pw@a.example:443", "https://me:pw@a.example:443", 2],
  ["https://a.example:443/./s?", "https://a.example/s", 2],
])("%s and %s make %i", async (first, second, count) => {
  const core = app.read(korvaneCoreServiceProvider);
  // Bound before the spy replaces the method; calling `core.fetchUrl` inside the mock would call
  // the mock again. The mock sends each download to the local server, whatever link is stored.
  const fetchUrl = core.fetchUrl.bind(core);
  vi.spyOn(core, "fetchUrl").mockImplementation((_, ...rest) => fetchUrl(`http://${host()}/s`, ...rest));
  // The second round must find the rows of the first: it may update them, but not add any.
  for (const link of [first, second, first, second]) valueOrThrow(await profiles.upsertRemote(link));
  const links = (await list()).map((profile) => profile.type === "remote" && profile.url);
  expect(links).toHaveLength(count);
  if (count === 2) expect(links).toEqual(expect.arrayContaining([first, second]));
});

// Choices made during a download win over those that came with the update, and picked proxies are
// followed by their server when its name changes. The server a.example is called A at first, then
// B, and moves to c.example, which is later called C.
test("what the user does during a download is not lost, and follows the proxies to their new names", async () => {
  const link = `http://${host()}/s`;
  valueOrThrow(await profiles.upsertRemote(link, { userOverride: { name: "Home", keepTop: 3 } }));
  const [profile] = await list();
  if (!profile) throw new Error("nothing was added");
  const rename = (userOverride: UserOverride) => profiles.setUserOverride(profile.id, { ...userOverride, keepTop: 9 });
  let edit: Promise<unknown> | undefined;
  answers = [
    async () => {
      valueOrThrow(await rename({ name: "Mine", keepTags: ["A § 1"], keepTopPinned: ["A § 1"] }));
      valueOrThrow(await profiles.setPinned(profile.id, true));
      const move = (config: string) => config.replace("a.example", "c.example");
      // Not awaited here: the edit queues behind the update that is waiting for this very answer,
      // so waiting for it would block both for ever. When its turn comes, the name is "Newer" and
      // no longer the "Mine" of when it was asked for, so "Older" is dropped.
      edit = profiles.offlineUpdate(profile, move, { userOverride: { name: "Older" } });
      valueOrThrow(await rename({ name: "Newer", keepTags: ["A § 1"], keepTopPinned: ["A § 1"] }));
      return { body: "vless://id@a.example:443#B" };
    },
  ];
  // The profile was called "Home" when this update was asked for and has been renamed since, so
  // "Work" loses. Nobody else has touched `enableFragment`, so that is stored.
  valueOrThrow(await profiles.upsertRemote(link, { userOverride: { name: "Work", enableFragment: true } }));
  expect(await edit).toMatchObject({ ok: true });
  const userOverride = {
    name: "Newer",
    keepTop: 9,
    keepTags: ["B § 1"],
    keepTopPinned: ["B § 1"],
    enableFragment: true,
  };
  expect(await list()).toMatchObject([{ name: "Newer", pinned: true, userOverride }]);
  expect(await config(profile.id)).toContain("c.example");

  const update = async (body: string) => {
    answers = [() => ({ body })];
    valueOrThrow(await profiles.upsertRemote(link));
  };
  const picked = async () => (await readActiveProfile(app))?.userOverride?.keepTags;
  // The picked "B § 1" is c.example since the edit, and that server is now called C.
  await update("vless://id@c.example:443#C\nvless://id@d.example:443#D");
  expect(await picked()).toEqual(["C § 1"]);
  // "B § 1" is a tag of the former list and becomes "C § 1"; "D § 2" exists in the present list
  // and stays as it is.
  const pick = (_: ProfileEntity, tagByNow: (tag: string) => string) => ({
    keepTags: ["B § 1", "D § 2"].map(tagByNow),
  });
  valueOrThrow(await profiles.setUserOverride(profile.id, pick)); // from a list that was open meanwhile
  expect(await picked()).toEqual(["C § 1", "D § 2"]);
  // None of the picked proxies is in this list, so the active profile shows no picks. They aren't
  // forgotten, though: once the next list has C again, both count, even "D § 2", which that list
  // lacks.
  await update("trojan://x@none.example:443#Please renew");
  expect(await picked()).toBeUndefined();
  await update("vless://id@c.example:443#C");
  expect(await picked()).toEqual(["C § 1", "D § 2"]);
});

// Picks count as soon as one of them is the tag of a proxy in the configuration. The tag may be
// written with JSON escapes, so a search for its plain text isn't enough, and the same text as a
// server's address must not count.
test.each([
  ["is found", '{"outbounds":[{"type":"vless","tag":"🇩🇪 ws/1"}]}'],
  ["is found in escapes", String.raw`{"outbounds":[{"type":"vless","tag":"\ud83c\udde9\ud83c\uddea ws\/1"}]}`],
  ["is found among thousands that are gone", '{"outbounds":[{"type":"vless","tag":"🇩🇪 ws/1"}]}', 5000],
  ["doesn't count without its proxy", '{"outbounds":[{"type":"vless","tag":"b","server":"🇩🇪 ws/1"}]}'],
])("a picked proxy %s", async (outcome, config, gone = 0) => {
  // The one tag that exists comes last, so a search that gives up after the first few would miss
  // it.
  const keepTags = [...Array.from({ length: gone }, (_, i) => `gone ${i}`), "🇩🇪 ws/1"];
  valueOrThrow(await profiles.addLocal(config, { keepTags }));
  // Set up after the add, which searches the file for other texts that must not be counted here.
  const search = vi.spyOn(app.read(platformProvider).files, "contains");
  const active = await readActiveProfile(app);
  // The expectation is taken from the case's title, so rewording a title can change it. With 5000
  // tags gone, all 5001 come back, not just the one that was found.
  expect(active?.userOverride?.keepTags).toEqual(outcome.includes("found") ? keepTags : undefined);
  expect(search.mock.calls.flatMap(([, texts]) => texts).length).toBeLessThan(100); // each goes through the whole file
});

test("what is asked for at once ends as if it came one after another", async () => {
  const link = `http://${host()}/s`;
  // The links differ only in the case of their scheme, so both adds wait in one queue, and the
  // second finds the first one's row and updates it.
  const adds = await Promise.all([profiles.upsertRemote(link), profiles.upsertRemote(link.replace("http", "HTTP"))]);
  expect(adds).toMatchObject([{ ok: true }, { ok: true }]);
  const [{ id: profileId } = { id: "" }, ...others] = await list();
  expect(others).toEqual([]);
  const newLink = `${link}?token=new`;
  // Both calls read the profile while it still has the old link. To the second, its own link is
  // therefore no change, and it downloads from whatever link is stored when its turn comes: the
  // new one.
  await Promise.all([newLink, link].map((url) => profiles.upsertRemote(url, { profileId })));
  expect(await list()).toMatchObject([{ id: profileId, url: newLink }]);
});

test("a profile that is deleted or cancelled during its download leaves nothing behind", async () => {
  const link = `http://${host()}/s`;
  valueOrThrow(await profiles.upsertRemote(link));
  answers = [
    async () => {
      const [profile] = await list();
      // The row goes while the update is running. The core still writes the content's file
      // afterwards; the update then finds no row to edit, fails, and discards that file itself.
      valueOrThrow(await profiles.deleteById(profile?.id ?? ""));
      return {};
    },
  ];
  expect(await profiles.upsertRemote(link)).toEqual(failure(new ProfileNotFoundFailure()));
  expect(files()).toEqual([]);

  const cancel = new AbortController();
  const core = app.read(korvaneCoreServiceProvider);
  const validate = core.validateConfigByPath.bind(core);
  // Cancels when the download is over and the core is about to check the content, so the signal
  // has to be heeded up to the insertion of the row.
  vi.spyOn(core, "validateConfigByPath").mockImplementation((...request) => {
    cancel.abort();
    return validate(...request);
  });
  answers = [() => ({})];
  const cancelled = await profiles.upsertRemote(link, { cancel: cancel.signal });
  expect(cancelled).toEqual(failure(new ProfileCancelByUserFailure()));
  expect([await list(), files()]).toEqual([[], []]);
});

test("what a killed app had not finished, and files that could not be removed, go at the next start", async () => {
  const add = async () => valueOrThrow(await profiles.addLocal("vless://id@a.example:443#A"));
  const edited = await add();
  const kept = files();
  const remove = vi.spyOn(app.read(platformProvider).files, "remove");
  // The update removes its temporary file first and the former content last. Both removals fail,
  // which leaves three files with the configuration itself.
  remove.mockRejectedValueOnce(new Error("disk full")).mockRejectedValueOnce(new Error("disk full"));
  valueOrThrow(await profiles.offlineUpdate({ id: edited, type: "local" }, "vless://id@b.example:443#B"));
  await expect.poll(() => remove.mock.calls).toHaveLength(2);
  expect(files()).toHaveLength(3);
  // One removal fails and the other doesn't end at all; `deleteById` must succeed without waiting
  // for either. Each leaves a configuration without a row: 3 + 2 = 5 files.
  for (const fail of [() => Promise.reject(new Error("disk full")), () => new Promise<void>(() => {})]) {
    const id = await add();
    remove.mockImplementationOnce(fail);
    valueOrThrow(await profiles.deleteById(id));
  }
  expect(files()).toHaveLength(5);
  const platform = device.connect();
  // Looks like the content of an update that was cut off before the core had checked it; no
  // profile has this id.
  const path = app.read(profilePathResolverProvider).tempFile("killed");
  await platform.files.write(path, new Uint8Array(1));
  await platform.files.write(`${path}.tmp`, new Uint8Array(1));
  const restarted = await startForTest(platform);
  await restarted.read(profileRepositoryProvider.future);
  // The start removes configurations without a row in the background, so they may still be there
  // when the repository is ready.
  await expect.poll(files).toEqual(kept);
  // The edited profile's former file was still there at the start. Its row was written after that
  // copy was made, so the new content stays and the copy is dropped.
  expect(await config(edited)).toContain("b.example");
  restarted.dispose();
});

const refuse = (): Promise<never> => Promise.reject(new Error("busy"));
function refuseToUndo(page: ProviderContainer) {
  // Called when the update edits its row, by which time the former content has been copied aside.
  // The next copy is thus the one that would bring it back, and only that one fails.
  vi.spyOn(page.read(platformProvider).files, "copy").mockImplementationOnce(refuse);
  return refuse();
}

// The proxy's name changes with each update, so a pick can be followed only if file and row belong
// together. If the file of "29 GB" stayed beside a row that names "A 30 GB § 1", the next
// comparison would find no such proxy. The former file therefore has to be put back, at the latest
// by the next start or update.
test.each([
  ["is refused by the storage", refuse, 30],
  ["ends with the app", () => new Promise<boolean>(() => {}), 30],
  ["can't be undone before the next start", refuseToUndo, 30],
  ["can't be undone before the next one", refuseToUndo, 28],
])("the picked proxies outlast an update that %s", async (_, end, left) => {
  const device = createDevice();
  // Each call connects a new app to the same device, as a restart would, and waits until the
  // repository has tidied up its folder.
  const open = async () => {
    const page = await startForTest(device.connect());
    await page.read(korvaneCoreServiceProvider).setup();
    await page.read(profileRepositoryProvider.future);
    return page;
  };
  const update = async (page: ProviderContainer, left: number) => {
    answers = [() => ({ body: `vless://id@a.example:443#A ${left} GB` })];
    return (await page.read(profileRepositoryProvider.future)).upsertRemote(`http://${host()}/s`);
  };
  const picked = async (page: ProviderContainer) => (await readActiveProfile(page))?.userOverride?.keepTags;
  const before = await open();
  valueOrThrow(await update(before, 30));
  const { id = "" } = (await readActiveProfile(before)) ?? {};
  const pick = { keepTags: ["A 30 GB § 1"] };
  valueOrThrow(await (await before.read(profileRepositoryProvider.future)).setUserOverride(id, pick));
  // Replaces a single edit, the one with which the next update would store its row. The core has
  // written the new file by then.
  const edit = vi.spyOn(before.read(profileDataSourceProvider), "edit").mockImplementationOnce(() => end(before));
  const ended = update(before, 29);
  await expect.poll(() => edit.mock.calls).toHaveLength(1);
  // In the case that never settles, 100 ms stand in for the end of the update; the others end by
  // themselves.
  await Promise.race([ended, new Promise((resolve) => setTimeout(resolve, 100))]);
  // Only the last case updates again in the same app. That update first restores the list of 30 GB
  // and then follows the pick from there to 28 GB.
  if (left < 30) valueOrThrow(await update(before, left));
  before.dispose();

  const after = await open();
  expect(await picked(after)).toEqual([`A ${left} GB § 1`]);
  // A further update shows that the restored file and the row match again, since the pick can
  // follow.
  valueOrThrow(await update(after, 27));
  expect(await picked(after)).toEqual(["A 27 GB § 1"]);
  after.dispose();
  await device.close();
});

test("an update doesn't wait until its proxies are compared, but what is picked meanwhile follows", async () => {
  const update = async (...names: string[]) => {
    answers = [() => ({ body: names.map((name) => `trojan://s@${name}.example:443#A`).join("\n") })];
    valueOrThrow(await profiles.upsertRemote(`http://${host()}/s`));
  };
  await update("a", "b");
  const [{ id = "" } = {}] = await list();
  const { files } = app.read(platformProvider);
  const read = files.read.bind(files);
  const held = new Subject<void>();
  // Holds back the first read, with which the comparison fetches the former list. The update below
  // must return all the same, because nothing is picked yet.
  vi.spyOn(files, "read").mockImplementationOnce((path) => firstValueFrom(held).then(() => read(path)));
  await update("c", "a", "b");
  const pinned = async () => (await readActiveProfile(app))?.userOverride?.keepTopPinned;
  // The new tags aren't known yet, so "A § 2" is stored unchanged at first. The promise ends only
  // after the comparison has corrected it.
  const picking = profiles.setUserOverride(id, (_, tagByNow) => ({ keepTopPinned: [tagByNow("A § 2")] }));
  await expect.poll(pinned).toEqual(["A § 2"]); // the app may end before its time
  held.next();
  valueOrThrow(await picking);
  expect(await pinned()).toEqual(["A § 3"]);
});

test("a link that is stored already is a question to the user, and an import takes no one's place", async () => {
  const link = `http://${host()}/s#Home`;
  const names = async () => (await list()).map(({ name, active }) => (active ? `${name}*` : name)).join(", ");
  const add = (choice: DuplicateProfileChoice | null) =>
    profiles.upsertRemote(link, { activate: true, onDuplicate: async () => choice });
  // Nothing has the link yet, so nobody is asked and the null answer doesn't matter; the same
  // answer cancels the next add.
  valueOrThrow(await add(null));
  expect(await add(null)).toEqual(failure(new ProfileCancelByUserFailure()));
  valueOrThrow(await add("addCopy"));
  expect(await names()).toBe("Home (2)*, Home");
  valueOrThrow(await add("useExisting"));
  // The name after the # belongs to the link too, so this is a new profile. It would become the
  // active one without `yieldsToActive`.
  valueOrThrow(await profiles.upsertRemote(`${link}2`, { yieldsToActive: true }));
  expect(await names()).toBe("Home*, Home (2), Home2");
});

test("an update keeps the OpenVPN password that the user entered", async () => {
  const link = `http://${host()}/s`;
  answers = [() => ({ body: "client\nremote vpn.example 1194\nauth-user-pass\n<ca>\nx\n</ca>" })];
  valueOrThrow(await profiles.upsertRemote(link));
  const [profile] = await list();
  if (!profile) throw new Error("nothing was added");
  const signIn = (text: string) => ovpnJsonWithCredentials(text, "", { username: "me", password: "pw" });
  // A function edits the configuration that the core has stored, not the text that was downloaded.
  valueOrThrow(await profiles.offlineUpdate(profile, signIn));
  // The server sends the same text without credentials, and the core writes the file anew from it,
  // so they have to be carried over from the former file.
  valueOrThrow(await profiles.upsertRemote(link));
  expect(ovpnUsername(await config(profile.id), "")).toBe("me");
});

test("a profile is serverless for as long as its configuration needs no server", async () => {
  const link = `http://${host()}/s`;
  const direct = (trick: object) => JSON.stringify({ outbounds: [{ type: "direct", tag: "d", ...trick }] });
  // One profile takes these contents in turn, so its mark has to go as well as come. The header
  // alone doesn't make a profile with a server serverless.
  const contents: [Answer, boolean][] = [
    [{ body: direct({ tls_fragment: { enabled: true } }) }, true],
    [{ headers: { serverless: "true" } }, false],
    [{ body: direct({ finalmask: { tcp: [] } }) }, true],
  ];
  for (const [answer, expected] of contents) {
    answers = [() => answer];
    valueOrThrow(await profiles.upsertRemote(link));
    expect((await list()).map(isServerless)).toEqual([expected]);
  }
  for (const profile of await list()) valueOrThrow(await profiles.offlineUpdate(profile, direct({})));
  expect((await list()).map(isServerless)).toEqual([false]);
});

test("it is known how each profile is protected, also after an update", async () => {
  // Puts 10,000 entries of 17 characters in front of the protected field, so looking only at the
  // beginning of the configuration would miss it.
  const proxies = '{"type":"vless"},'.repeat(10_000);
  valueOrThrow(await profiles.addLocal(`{"outbounds":[${proxies}{"password":{"_enc":"x"}}]}`, { name: "a" }));
  valueOrThrow(await profiles.addLocal("vless://id@a.example:443#A", { name: "b" }));
  // The profile that was added last is the active one, so "b" comes before "a".
  const [open, locked] = await list(); // the active one first
  const lockOf = ({ id }: { id: string }) => app.read(profileLockProvider(id).future);
  if (!locked || !open) throw new Error("nothing was added");
  expect([await lockOf(locked), await lockOf(open)]).toMatchObject([{ protection: "fields" }, { protection: "none" }]);
  expect(await lockOf({ id: "gone" })).toEqual({ protection: "none", encryptedLink: false });

  // Keeps the provider in use, so that it has to notice the update by itself; the listener is
  // removed when the test ends.
  onTestFinished(app.listen(profileLockProvider(open.id), () => {}));
  valueOrThrow(await profiles.offlineUpdate(open, '{"outbounds":[{"password":{"_enc":"x"}}]}'));
  await expect.poll(() => app.read(profileLockProvider(open.id)).value?.protection).toBe("fields");
});

test("a damaged row hides no other", async () => {
  for (const name of ["a", "b", "c"]) valueOrThrow(await profiles.addLocal("vless://id@a.example:443#A", { name }));
  const db = app.read(dbProvider);
  // Writes to the table directly, since the repository would not store such values.
  const damage = (name: string, columns: ProfileEntriesCompanion) =>
    db.updateTable("profileEntries").set(columns).where("name", "=", name).execute();
  await damage("b", { userOverride: "{", populatedHeaders: "{" });
  // A Date ends at 8.64e15 ms, so this value can't be given as one and goes in as raw SQL. The row
  // can't be read and is left out, whereas "b" stays in the list despite its broken JSON.
  await damage("c", { lastUpdate: sql`9e15` as unknown as Date });
  expect((await list()).map(({ name }) => name)).toEqual(["a", "b"]);
});
