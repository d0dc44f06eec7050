/*
 * Drives the share dialog in a rendered overlay host and checks what reaches the clipboard, the
 * dialog notifier or another device. Each test gets a fresh device and app. `share` stores a local
 * profile and opens its dialog, `choose` picks an option in a step, and `copied` waits until the
 * text may go out and reads it back from the device's clipboard. Local HTTP servers play the
 * subscription's provider and the receiving device.
 */
import { once } from "node:events";
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { text } from "node:stream/consumers";
import { fireEvent, render, screen, waitFor } from "@testing-library/react";
import { firstValueFrom } from "rxjs";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { createDevice, type DevelopmentDevice } from "../../../../host/device/create_device.ts";
import { startForTest } from "../../../../testing/start_for_test.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import { OverlayHost } from "../../../core/router/overlay_host.tsx";
import type { ProviderContainer } from "../../../core/state/container.ts";
import { ProviderScope } from "../../../core/state/react.tsx";
import { valueOrThrow } from "../../../core/utils/result.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";
import { profileRepositoryProvider } from "../data/profile_repository.ts";
import type { ProfileEntity } from "../model/profile_entity.ts";
import { shareProfile } from "../notifier/share_profile.ts";

let device: DevelopmentDevice;
let app: ProviderContainer;
beforeEach(async () => {
  device = createDevice();
  app = await startForTest(device.connect());
  await app.read(korvaneCoreServiceProvider).setup();
  // Dialogs appear only where the overlay host is rendered, so this comes before a test opens one.
  render(
    <ProviderScope container={app}>
      <OverlayHost />
    </ProviderScope>,
  );
});
afterEach(async () => {
  app.dispose();
  await device.close();
});

/**
 * The tests look for `a.example` to tell a readable configuration from a locked one.
 */
const config = JSON.stringify({ outbounds: [{ type: "trojan", tag: "A", server: "a.example", password: "p" }] });

async function share(content: string) {
  const profiles = await app.read(profileRepositoryProvider.future);
  const id = valueOrThrow(await profiles.addLocal(content, { name: "Home" }));
  // The call isn't waited for; the profile's name on the screen is the sign that the dialog is
  // there.
  void shareProfile(app, valueOrThrow(await profiles.getById(id)) as ProfileEntity);
  await screen.findByText("Home");
}
const tap = (name: RegExp, role = "button") => fireEvent.click(screen.getByRole(role, { name }));
/**
 * The patterns should match just the start of a name, because a step's button also contains the
 * label of the current choice.
 */
async function choose(step: RegExp, choice: RegExp) {
  tap(step);
  await screen.findByRole("radio", { name: choice });
  tap(choice, "radio");
  expect(screen.getByRole("button", { name: step })).toHaveFocus(); // so that a remote control can go on from there
}
async function copied() {
  // While a change is being worked in, the ways to share are inside an inert box, and a click at
  // that time could copy the former text.
  await waitFor(() => expect(screen.getByRole("button", { name: "Copy" }).closest("[inert]")).toBeNull());
  tap(/^Copy$/);
  // The changed label shows that copying is done, so the clipboard can be read now.
  await screen.findByRole("button", { name: "Copied" });
  return device.switches.now.clipboard ?? "";
}

test("nothing can go out the way it was before the user locked it", async () => {
  await share(config);
  await screen.findByRole("button", { name: "Copy" });
  await choose(/^Disguise/, /^None/);
  expect(await copied()).toBe(config);
  const code = () => screen.queryByRole("img", { name: "QR code" });
  expect(code()).toBeVisible();
  await choose(/^Lock/, /^All/);
  // Checked right after the choice: the text must be held back from then on, not just once the
  // encryption has finished. The pattern fits both `Copy` and `Copied`, as the button may still
  // show the latter.
  expect(screen.getByRole("button", { name: /^Cop/ }).closest("[inert]")).not.toBeNull();
  // Queries by role skip hidden elements, so a code that merely keeps its place counts as gone.
  expect(code()).toBeNull();
  // The exact name makes this wait until the button no longer says `Copied`; otherwise the label
  // from the first copy could pass for the second.
  await screen.findByRole("button", { name: "Copy" });
  expect(await copied()).toMatch(/^kenc:/);
  expect(code()).toBeVisible();
});

test.for([/^All/, /^Important/])("the password typed for the lock %s is the one that unlocks", async (lock) => {
  await share(config);
  await screen.findByRole("button", { name: "Copy" });
  await choose(/^Disguise/, /^None/);
  await choose(/^Lock/, lock);
  tap(/^Add.* password/);
  fireEvent.change(screen.getByLabelText(/^Decryption password/), { target: { value: "pw" } });

  const profiles = await app.read(profileRepositoryProvider.future);
  // The copied text comes back as a new profile, as it would on the receiver's side. The address
  // must be missing from it until the password is given.
  const id = valueOrThrow(await profiles.addLocal(await copied()));
  expect(valueOrThrow(await profiles.getRawConfig(id))).not.toContain("a.example");
  await profiles.unlock(id, "pw");
  expect(valueOrThrow(await profiles.getRawConfig(id))).toContain("a.example");
});

test("a protected profile goes out as its provider gave it", async () => {
  const { content } = await app.read(korvaneCoreServiceProvider).configEncrypt(config, "fields", "pw");
  await share(content);
  await screen.findByRole("button", { name: "Copy" });
  // An encrypted text offers no lock to choose, only the disguise.
  expect(screen.queryByRole("button", { name: /^Lock/ })).toBeNull();
  await choose(/^Disguise/, /^None/);
  expect(await copied()).toBe(content);
});

test("a link that anyone can read isn't called encrypted, even if what it leads to is", async () => {
  // The server answers with an encrypted configuration while its own link is plain, and the notice
  // has to go by the link.
  const { content } = await app.read(korvaneCoreServiceProvider).configEncrypt(config, "full", "pw");
  const server = createServer((_, response) => response.end(content)).listen(0, "127.0.0.1");
  // Port 0 lets the system pick a free port, which is known only once the server listens.
  await once(server, "listening");
  const profiles = await app.read(profileRepositoryProvider.future);
  valueOrThrow(await profiles.upsertRemote(`http://127.0.0.1:${(server.address() as AddressInfo).port}/s`));
  const [profile] = valueOrThrow(await firstValueFrom(profiles.watchAll()));
  void shareProfile(app, profile as ProfileEntity);
  await screen.findByText(/^Only the link is disguised/);
  server.close();
});

test("a subscription's encrypted link is passed on as it is, without its configuration", async () => {
  const server = createServer((_, response) => response.end(config)).listen(0, "127.0.0.1");
  await once(server, "listening");
  const link = `http://127.0.0.1:${(server.address() as AddressInfo).port}/s`;
  const { content } = await app.read(korvaneCoreServiceProvider).configEncrypt(link, "full", "pw");
  const profiles = await app.read(profileRepositoryProvider.future);
  valueOrThrow(await profiles.upsertRemote(content));
  // The server takes no new connections from here on, so what is shared has to come from what was
  // stored.
  server.close();
  const [profile] = valueOrThrow(await firstValueFrom(profiles.watchAll()));
  // The dialog itself is replaced, as only what is handed to it matters: the kind, and the text
  // that `load` yields.
  const show = vi.spyOn(app.read(dialogNotifierProvider), "showShareProfile").mockResolvedValue();
  await shareProfile(app, profile as ProfileEntity);
  const [shared] = show.mock.lastCall ?? [];
  expect([shared?.kind, await shared?.load()]).toEqual(["encrypted", content]);
});

test("a subscription's link goes to the device whose code is scanned", async () => {
  const received: string[] = [];
  // Plays the receiving device: it notes the path together with the posted `link` field and
  // answers with a redirect.
  const tv = createServer(async (request, response) => {
    received.push(`${request.url} ${new URLSearchParams(await text(request)).get("link")}`);
    response.writeHead(303, { location: "/" }).end();
  }).listen(0, "127.0.0.1");
  await once(tv, "listening");
  const toasts: string[] = [];
  app.read(inAppNotificationControllerProvider).toasts.subscribe(({ message }) => toasts.push(message));
  const dialogs = app.read(dialogNotifierProvider);
  const scan = vi.spyOn(dialogs, "showQrScanner");
  const link = "https://provider.example/s?a=1&b=2#Home";
  void dialogs.showShareProfile({ kind: "link", name: "Home", load: async () => link });

  // The first code is the listening server's address with a number as its path; the second is an
  // ordinary web address that must be turned down.
  for (const code of [`127.0.0.1:${(tv.address() as AddressInfo).port}/123456`, "https://a.example"]) {
    // Queued before the click, since the scanner's answer is asked for as soon as the button is
    // pressed.
    scan.mockResolvedValueOnce(code);
    // Counting beforehand lets the wait below end with this round's toast and not with an earlier
    // one.
    const sent = toasts.length;
    const button = await screen.findByRole("button", { name: "Send to another device" });
    await waitFor(() => expect(button).toBeEnabled());
    fireEvent.click(button);
    await waitFor(() => expect(toasts.length).toBeGreaterThan(sent));
  }
  expect(toasts).toEqual([expect.stringMatching(/^Sent/), expect.stringMatching(/^That is not/)]);
  // The single entry shows that the refused code sent nothing here, and that the link kept its `&`
  // and `#` on the way.
  expect(received).toEqual([`/123456 ${link}`]);
  tv.close();
});
