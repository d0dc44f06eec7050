/*
 * Runs adds and updates of profiles through the real notifiers and repository, with a local HTTP
 * server as the source of subscriptions. A test sets `answer` for the server and `reply` for the
 * dialogs, starts an add or update, then compares the stored profiles from `list` and the messages
 * in `said`. The app, its store, the server and these variables are shared by the whole file, so
 * the tests must run one after the other, and `beforeEach` puts everything back first.
 */
import { createServer, type IncomingMessage, type ServerResponse } from "node:http";
import type { AddressInfo } from "node:net";
import { strToU8, zipSync } from "fflate";
import { firstValueFrom } from "rxjs";
import { afterAll, beforeEach, expect, test, vi } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { answerForTest, type DialogProps } from "../../../../testing/answer_for_test.ts";
import { startForTest } from "../../../../testing/start_for_test.ts";
import { stub } from "../../../../testing/stub.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import { valueOrThrow } from "../../../core/utils/result.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";
import { reconnectProvider } from "../../connection/notifier/reconnect.ts";
import { ovpnUsername } from "../credentials/ovpn_endpoints.ts";
import { profileRepositoryProvider } from "../data/profile_repository.ts";
import { addInTurn, addProfileNotifierProvider, addProfileRetryProvider } from "./add_profile_notifier.ts";
import { updateProfileNotifierProvider } from "./update_profile_notifier.ts";

const device = createDevice();
/**
 * Stands in for the real reconnect, so that tests can count the calls without a tunnel.
 */
const reconnect = vi.fn(async () => {});

/**
 * Looked up anew at each request, so a test can change the server's behaviour between two
 * downloads.
 */
let answer: (request: IncomingMessage, response: ServerResponse) => void;
const server = createServer((request, response) => answer(request, response)).listen(0, "127.0.0.1");
/**
 * Port 0 above lets the system pick a free port, so the link can only be built once the server
 * listens. The part after `#` names the profile and isn't sent: the server sees `/s`.
 */
const link = () => `http://127.0.0.1:${(server.address() as AddressInfo).port}/s#Home`;

/** What the app said to the user, and how the user answers its dialogs. */
let said: DialogProps[];
let reply: (dialog: DialogProps) => unknown;

const app = await startForTest(device.connect(), [stub(reconnectProvider, () => reconnect)]);
await app.read(korvaneCoreServiceProvider).setup();
const profiles = await app.read(profileRepositoryProvider.future);
app.listen(addProfileNotifierProvider, () => {});
// Toasts go into the same list as dialogs, in the order in which they appear, so one comparison
// covers both.
app.read(inAppNotificationControllerProvider).toasts.subscribe(({ message }) => said.push({ toast: message }));
answerForTest(app, (dialog) => {
  said.push(dialog);
  return reply(dialog);
});
// The deletions are awaited before `said` and the mock are emptied, so that nothing they cause
// counts for the next test.
beforeEach(async () => {
  answer = (_, response) => response.end("vless://id@a.example:443#A");
  for (const { id } of await list()) await profiles.deleteById(id);
  reply = () => undefined;
  said = [];
  reconnect.mockClear();
});
afterAll(async () => {
  server.close();
  app.dispose();
  await device.close();
});

/**
 * Takes the first value of the watched query and stops, so each call shows the store as it is at
 * that moment.
 */
const list = async () => valueOrThrow(await firstValueFrom(profiles.watchAll({ sort: "name" })));
const adder = () => app.read(addProfileNotifierProvider.notifier);
const lock = async (text: string, mode: string) =>
  (await app.read(korvaneCoreServiceProvider).configEncrypt(text, mode, "pw")).content;

test.each([
  ["updated", (id: string) => app.read(updateProfileNotifierProvider(id).notifier).updateProfile()],
  ["added again", () => adder().addClipboard(link())],
])("a stored link that wants a password by now is %s with it", async (_, download) => {
  await adder().addClipboard(link());
  const [{ id } = { id: "" }] = await list();
  // From here on the server lets in only this user name and password. The password is full of
  // characters that have a meaning in a URL.
  answer = ({ headers }, response) => {
    const isRight = headers.authorization === `Basic ${btoa("me:p@s:/#%")}`;
    if (isRight) response.end("vless://id@b.example:443#B");
    else response.writeHead(401, { "www-authenticate": 'Basic realm="s"' }).end();
  };
  said = [];
  // The first password is wrong, so the question has to come a second time.
  const passwords = ["wrong", "p@s:/#%"];
  reply = async ({ name }) => {
    // A dialog with a `name` asks about a profile that exists already; the others here ask for the
    // sign-in.
    if (name) return "useExisting";
    // While the question is open, the stored profile must still have its old link, without a user
    // name or password.
    expect(await list()).toMatchObject([{ id, url: link() }]);
    return { username: "me", password: passwords.shift() };
  };
  await download(id);
  // The accepted password is kept in the link percent-encoded, `p@s:/#%` as `p%40s%3A%2F%23%25`;
  // unencoded, its `/` or `#` would end the host part early.
  expect(await list()).toMatchObject([{ id, url: link().replace("//", "//me:p%40s%3A%2F%23%25@") }]);
  const title = "Sign in to the subscription";
  const questions = said.filter((dialog) => dialog.title === title);
  expect(questions).toMatchObject([
    { initialUsername: undefined, error: undefined },
    { initialUsername: "me", error: "The user name or password is wrong. Try again." },
  ]);
  // Adding the link again may ask once about the existing profile, but not once more after the
  // sign-in.
  expect(said.filter(({ name }) => name === "Home").length).toBeLessThan(2);
});

// The last row also has a capital in the scheme, percent-encoding and blanks around it, none of
// which may matter.
test.each([
  ["pasted", (text: string) => text],
  ["in an import link", (text: string) => `korvane://import/${text}`],
  ["encoded in an import link", (text: string) => ` Clash://import/${encodeURIComponent(text)}\n`],
])("whatever is %s is recognised, and what it lacks is asked for", async (_, wrap) => {
  const passwords = ["no", "pw"];
  // Dialogs with a title get a user name and a password; those without one get the next of
  // `passwords`, first the wrong one.
  reply = ({ title }) => (title ? { username: "me", password: "pw" } : passwords.shift());

  // The bare origin is refused with 400 and so ends up as the local proxy "HTTP", while `/s` gives
  // content and becomes a remote profile.
  answer = ({ url }, response) => (url === "/" ? response.writeHead(400).end() : response.end("vless://id@a.example"));
  await adder().addClipboard(wrap(new URL(link()).origin));
  await adder().addClipboard(wrap(link()));
  await adder().addClipboard(wrap(await lock(link(), "full")));
  await adder().addClipboard(wrap(await lock("trojan://pw@a.example:443#Locked", "open")));
  // `auth-user-pass` comes without any credentials, so they have to be asked for.
  await adder().addClipboard(wrap(btoa("client\nremote vpn.example 1194\nauth-user-pass\n<ca>\nx\n</ca>")));
  await adder().addClipboard(wrap("vless://id@a.example:443?path=%2Fa#My VLESS"));
  expect((await list()).map(({ type, name }) => `${type} ${name}`).sort()).toEqual([
    "local HTTP",
    "local Locked",
    "local My VLESS",
    "local OpenVPN",
    "remote Home",
    "remote Remote Profile",
  ]);
  const openvpn = (await list()).find(({ name }) => name === "OpenVPN");
  // The user name that was typed in is now part of the stored config.
  expect(ovpnUsername(valueOrThrow(await profiles.getRawConfig(openvpn?.id ?? "")), "")).toBe("me");
  const errors = said
    .filter(({ message }) => String(message).startsWith("I do not understand"))
    .map(({ error }) => error);
  // The first question has no error; the second one follows from the password "no".
  expect(errors).toEqual([undefined, "The password is wrong. Try again."]);
});

test("a disguise that begins with a link is seen through", async () => {
  const carrier = "https://a.example/chat#news my {} friend";
  const core = app.read(korvaneCoreServiceProvider);
  // The result begins with the carrier's link. Taken for a subscription it would be downloaded, so
  // the local profile "Hidden" proves that the disguise was tried first.
  const { content } = await core.encodifyEncode("trojan://pw@a.example:443#Hidden", "mini", "en", "", carrier);
  await adder().addClipboard(content);
  expect(await list()).toMatchObject([{ type: "local", name: "Hidden" }]);
});

test("a subscription is one profile, however the blanks in its name are written", async () => {
  reply = ({ name }) => name && "useExisting";
  await adder().addManual(`${link()} VPN`, {});
  await adder().addClipboard(`${link()} VPN`);
  await adder().addClipboard(`${link()}%20VPN`);
  // All three adds end in one profile, whose link has the blank as `%20`.
  expect(await list()).toMatchObject([{ type: "remote", name: "Home VPN", url: `${link()}%20VPN` }]);
});

// The links are 27, 28 and 29 bytes long, which gives no, two and one `=` at the end of each line.
test.each(["A", "Aa", "Aaa"])("pasted lines that are each Base64 stay apart, with any padding: %s", async (name) => {
  await adder().addClipboard(["a", "b"].map((host) => btoa(`trojan://pw@${host}.example:443#${name}`)).join("\n"));
  const [profile] = await list();
  expect(profile?.name).not.toContain("pw");
  const { outbounds } = JSON.parse(valueOrThrow(await profiles.getRawConfig(profile?.id ?? "")));
  expect(outbounds).toMatchObject([{ server: "a.example" }, { server: "b.example" }]);
});

test.each([
  ["http://", "http://"],
  ["http://me:pw@", "HTTP://", "/#Home"],
])("a subscription stored as %s… isn't taken for a proxy when %s…%s is added", async (before, now, end = "") => {
  const { host } = new URL(link());
  await adder().addClipboard(before + host);
  // For an unknown address a 400 would lead to a local proxy, as in the test of recognised texts.
  // Here the address is a stored subscription, so the failure has to be reported instead.
  answer = (_, response) => response.writeHead(400).end();
  reply = ({ name }) => name && "useExisting";
  await adder().addClipboard(now + host + end);
  // The add doesn't wait for the failure dialog, so it can appear after `addClipboard` has
  // returned.
  await vi.waitFor(() => expect(said.at(-1)).toMatchObject({ failure: { statusCode: 400 } }), 10_000);
  expect(await list()).toMatchObject([{ type: "remote", url: before + host }]);
});

test("what waits for its turn is added after an add that fails or succeeds", async () => {
  const texts = ["nonsense", "trojan://pw@b.example:443#B", "trojan://pw@c.example:443#C"];
  // All three start at once. Calling `addClipboard` directly would drop those that come during the
  // first add; `addInTurn` waits, and goes on even when the add before it failed.
  await Promise.all(texts.map((text) => addInTurn(app, (adder) => adder.addClipboard(text))));
  expect(await list()).toMatchObject([{ name: "C", active: true }, { name: "B" }]);
  await expect.poll(() => said.filter(({ title }) => title === "Failed to add profile")).toHaveLength(1);
});

test("of several files, those that can be read are added, and those that the user leaves out are no failures", async () => {
  const zip = zipSync({ "a.txt": strToU8("vless://id@a.example:443"), "b.txt": strToU8("vless://id@b.example:443") });
  await adder().addFiles([
    { name: "Work.ZIP", content: zip },
    { name: "broken.zip", content: strToU8("PK") },
    { name: "locked.txt", content: strToU8(await lock("trojan://pw@d.example:443#D", "open")) },
    { name: "one.txt", content: strToU8("trojan://pw@c.example:443#C") },
  ]);
  // The archive with two files becomes one profile, named after the file without its ending.
  expect((await list()).map(({ name }) => name)).toEqual(["C", "Work"]);
  const [password, ...toasts] = said;
  expect(password?.message).toContain("enter its password");
  // `locked.txt` is missing from the count because its password dialog got no answer, which counts
  // as cancelled. The success toast comes from the add itself, the summary only after it.
  expect(toasts).toEqual([{ toast: "Profile saved" }, { toast: "2 added\n1 failed: broken.zip" }]);
});

test("a failed add explains itself", async () => {
  const title = "Failed to add profile";
  const retries: unknown[] = [];
  const stopListening = app.listen(addProfileRetryProvider, (_, retry) => retries.push(retry?.next));
  answer = (_, response) => response.writeHead(503).end();
  await adder().addClipboard(link());
  stopListening();
  // The failed first try announces try 2; the end of the add then resets the state to null, seen
  // here as undefined.
  expect(retries).toEqual([2, undefined]);
  await vi.waitFor(() => expect(said).toMatchObject([{ title, failure: { problem: "serverError" } }]), 10_000);
  answer = (_, response) => response.end("<html>");
  await adder().addManual(link(), {});
  await vi.waitFor(() => expect(said[1]).toMatchObject({ title, received: { kind: "html" } }), 10_000);
  // The content is itself a link. It is followed, and the failure is that of the second address,
  // where nothing listens.
  answer = (_, response) => response.end("http://127.0.0.1:1/linked");
  await adder().addManual(link(), {});
  await vi.waitFor(() => expect(said[2]).toMatchObject({ title, failure: { problem: "refused" } }), 10_000);
  await adder().addFiles([{ name: "empty.txt", content: strToU8(" \n") }]);
  await vi.waitFor(() => expect(said[3]?.message).toContain("No profile or QR code in this file"), 10_000);
  // Blank text is turned away before an add starts, so there is a hint as a toast and no failure
  // dialog.
  await adder().addClipboard(" \n");
  expect(said.slice(4)).toEqual([{ toast: "Copy a link, a config or a QR code image first" }]);
});

test.each([
  ["a link", ""],
  ["a text with links in it", "trojan://pw@a.example:443#A\n"],
])("%s that the user gives up is neither added nor talked about", async (_, before) => {
  const ended = new Promise((resolve) => {
    // The response is never ended. Invalidating the provider aborts the download, and only the
    // closed connection resolves `ended`.
    answer = (_, response) => {
      response.on("close", resolve);
      app.invalidate(addProfileNotifierProvider);
    };
  });
  const add = adder().addClipboard(before + link());
  // The first add is still loading, so this one is ignored and must not show up in the list.
  await adder().addClipboard("trojan://pw@b.example:443#Ignored");
  await Promise.all([add, ended]);
  // Giving up also drops the proxy that stood before the link, and the rebuilt notifier starts
  // again with false.
  expect([await list(), said, app.read(addProfileNotifierProvider).value]).toEqual([[], [], false]);
});

test("a running tunnel takes over an update of its profile, once for two taps", async () => {
  for (const name of ["a", "b"]) await adder().addManual(link() + name, { name });
  // The active profile comes first in the list, whatever its name.
  const [active, other] = await list();
  const update = (id = "") => app.read(updateProfileNotifierProvider(id).notifier).updateProfile();
  // Each successful add above has called `reconnect` too, and those calls must not be counted.
  reconnect.mockClear();
  await update(other?.id);
  expect(reconnect).not.toHaveBeenCalled();
  said = [];
  // Both updates start before either is done; one toast and one reconnect show that they share a
  // single run.
  await Promise.all([update(active?.id), update(active?.id)]);
  const [updated] = await list();
  expect(updated?.lastUpdate).not.toEqual(active?.lastUpdate);
  expect(reconnect).toHaveBeenCalledOnce();
  expect(said).toEqual([{ toast: "Profile updated" }]);
});

test("nobody hears of a failed update of a profile that they have deleted meanwhile", async () => {
  await adder().addClipboard(link());
  const [{ id } = { id: "" }] = await list();
  const update = () => app.read(updateProfileNotifierProvider(id).notifier).updateProfile();
  answer = (_, response) => response.writeHead(404).end();
  said = [];
  await update();
  // The counterpart: while the profile exists, the same failure is shown.
  await vi.waitFor(() => expect(said).toMatchObject([{ failure: { problem: "notFound" } }]), 10_000);
  // The profile is deleted while the update waits for its answer, so the 404 arrives when nothing
  // is left to talk about.
  answer = async (_, response) => {
    await profiles.deleteById(id);
    response.writeHead(404).end();
  };
  await update();
  // A dialog that stays away can't be waited for, so a late one gets 50 ms to appear.
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(said).toHaveLength(1);
});

test("an update among many asks and says nothing", async () => {
  await adder().addClipboard(link());
  const [profile] = await list();
  const update = () =>
    app.read(updateProfileNotifierProvider(profile?.id ?? "").notifier).updateProfile({ isBulk: true });
  said = [];
  expect(await update()).toMatchObject({ ok: true });
  answer = (_, response) => response.writeHead(401, { "www-authenticate": "Basic" }).end();
  // With `isBulk` the demand for a password comes back as a failure for the caller instead of
  // opening a dialog.
  expect(await update()).toMatchObject({ failure: { problem: "authRequired" } });
  expect(said).toEqual([]);
});
