/*
 * Drives DialogNotifier through the rendered app: a test calls one of its methods, acts on the
 * dialog that appears and checks what the returned promise resolves with. Device, container and
 * notifier are created anew for each test and shared through module variables, which the small
 * step helpers rely on only indirectly, by querying the screen. The table covers the plain
 * answers, and the tests after it cover repeated requests, abort signals, stored consent, foreign
 * Markdown and suggestions.
 */
import { act, fireEvent, screen, waitFor } from "@testing-library/react";
import { afterEach, beforeEach, expect, it, test, vi } from "vitest";
import { createDevice, type DevelopmentDevice } from "../../../../host/device/create_device.ts";
import { renderForTest } from "../../../../testing/render_for_test.tsx";
import { startForTest } from "../../../../testing/start_for_test.ts";
import { Preferences } from "../../preferences/preferences.ts";
import type { ProviderContainer } from "../../state/container.ts";
import { OptionalRange } from "../../utils/optional_range.ts";
import { isPortOrPortRange } from "../../utils/text/text_checks.ts";
import { goBack } from "../../widget/focus/back.ts";
import { type DialogNotifier, dialogNotifierProvider } from "./dialog_notifier.ts";

let device: DevelopmentDevice;
let app: ProviderContainer;
let dialogs: DialogNotifier;
// The notifier must come from the same container that is rendered, because its dialogs appear in
// that tree.
beforeEach(async () => {
  device = createDevice();
  app = await startForTest(device.connect());
  dialogs = app.read(dialogNotifierProvider);
  renderForTest(app);
});
afterEach(() => device.close());

/**
 * A dismissal takes the route of the back key, so it closes the dialog without an answer and shows
 * the notifier's fallback, such as false or "notNow".
 */
const dismiss = () => act(goBack);
/**
 * Returns a function because the table is built before any dialog exists; the text is looked up
 * only when the step runs.
 */
const tap = (text: string) => () => fireEvent.click(screen.getByText(text));
/**
 * Replaces the whole text in one change event instead of typing it key by key. It expects exactly
 * one open dialog and uses the first input in it.
 */
const write = (text: string) => () =>
  fireEvent.change(screen.getByRole("dialog").querySelector("input") as HTMLInputElement, { target: { value: text } });
const tab = () => fireEvent.keyDown(screen.getByRole("combobox"), { key: "Tab" });
/**
 * Stands for Enter on the focused button, so it depends on the preceding Tab step having moved the
 * focus to OK.
 */
const tapFocused = () => fireEvent.click(document.activeElement as Element);

const question = { title: "Delete?", message: "It is gone then." };
const size = { title: "Size", options: [1, 5, 10], selected: 5, defaultOption: 1, labels: { 1: "1 MB" } };
const region = { title: "Region", options: ["ir", "cn"], selected: "ir", getLabel: String, onReset: () => {} };
const protocols = {
  title: "Protocol",
  options: ["tls", "http", "dns"],
  ticked: ["tls", "http"],
  labels: { dns: "DNS" },
};
/**
 * The validator sees the text before the parser does, so "0" is refused as text and never becomes
 * a number.
 */
const port = { title: "Port", value: 80, parser: Number, digitsOnly: true, validator: (text: string) => text !== "0" };
const range = { title: "Size", value: "10-30", validator: (text: string) => OptionalRange.tryParse(text) !== null };
/**
 * This validator returns null for valid text and a message otherwise, unlike those of
 * showSettingInput above, which return a boolean.
 */
const rulePort = { title: "Ports", validator: (text: string) => (isPortOrPortRange(text) ? null : "no port") };
const agent = { title: "Agent", value: "old", possibleValues: ["a", "b"], onReset: () => {} };
const secret = { title: "Secret", value: "old", optionalAction: { label: "Copy", onTap: () => {} } };

// Each row holds a name, the call that opens the dialog, the steps and the expected answer. Rows
// that tap OK twice show that a refused text keeps the dialog open: "0" fails, then "۴۴3 a" gives
// 443. In the "several" row, ticking DNS appends it and unticking tls removes that, which leaves
// http and dns. The secret keeps its Persian digit, whereas the agent's text, typed into the field
// with suggestions, comes back as "8.8".
it.each<[name: string, open: (dialogs: DialogNotifier) => Promise<unknown>, steps: (() => unknown)[], answer: unknown]>(
  [
    ["a question that is dismissed", (on) => on.showConfirmation(question), [dismiss], false],
    ["a question", (on) => on.showConfirmation(question), [tap("OK")], true],
    ["a search that nobody wants", (on) => on.showDeepSearch("WARP"), [dismiss], "notNow"],
    [
      "a text",
      (on) => on.showSettingText({ title: "Name" }),
      [write("  "), tap("OK"), write(" Home "), tap("OK")],
      "Home",
    ],
    ["a number", (on) => on.showSettingInput(port), [write("0"), tap("OK"), write("۴۴3 a"), tap("OK")], 443],
    ["a range", (on) => on.showSettingInput(range), [write("٥-۱۰"), tap("OK")], "5-10"],
    ["a port", (on) => on.showSettingText(rulePort), [write("۴۴۳"), tap("OK")], "443"],
    ["a secret as it is", (on) => on.showSettingInput(secret), [write("رمز۱"), tap("OK")], "رمز۱"],
    ["a text after the extra button", (on) => on.showSettingInput(secret), [write("new"), tap("Copy")], "new"],
    ["a text after Tab and Enter", (on) => on.showSettingInput(agent), [write("۸.8"), tab, tapFocused], "8.8"],
    ["one of several", (on) => on.showSettingRadio(size), [tap("10")], 10],
    ["the default", (on) => on.showSettingRadio(size), [tap("Reset")], 1],
    ["nothing after a reset", (on) => on.showSettingPicker(region), [tap("Reset")], undefined],
    ["several", (on) => on.showSettingCheckbox(protocols), [tap("DNS"), tap("tls"), tap("Done")], ["http", "dns"]],
  ],
)("answers %s", async (_, open, steps, answer) => {
  const answered = open(dialogs);
  // The dialog's module is imported on demand, so the steps have to wait until it is on screen.
  await screen.findByRole("dialog");
  // The steps need no waiting in between, since fireEvent and act apply React's updates before
  // they return.
  for (const step of steps) step();
  expect(await answered).toEqual(answer);
});

test("two quick taps open one dialog", async () => {
  // Every call passes a new onTap function, so the two requests must count as the same although
  // their props are not identical objects.
  const open = () => dialogs.showSettingInput({ ...secret, optionalAction: { label: "Copy", onTap: () => {} } });
  const answers = [open(), open()];
  // The second request resolves while the first dialog is still unanswered, so it must not wait
  // for that one.
  expect(await answers[1]).toBeUndefined();
  fireEvent.click(await screen.findByText("OK"));
  expect(await answers[0]).toBe("old");
  // Once the first dialog is gone, the same request has to open a dialog again.
  await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());
  const again = open();
  fireEvent.click(await screen.findByText("OK"));
  expect(await again).toBe("old");
});

test("a question that is no longer needed goes away, also before it is shown", async () => {
  const [early, late] = [new AbortController(), new AbortController()];
  const unseen = dialogs.askChainConsent("warp", early.signal);
  // The abort comes right after the call, while the dialog is still loading, and the missing
  // answer turns into false.
  early.abort();
  expect(await unseen).toBe(false);
  const seen = dialogs.askChainConsent("warp", late.signal);
  await screen.findByRole("dialog");
  act(() => late.abort());
  expect(await seen).toBe(false);
  await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());
});

test("what is asked for again after it has opened, or about something else, opens too", async () => {
  const shown = () => screen.queryAllByText(question.message);
  // Title and message are the same in both requests; the differing key alone makes them two
  // questions, hence two dialogs.
  void dialogs.showConfirmation({ ...question, key: "a" });
  void dialogs.showConfirmation({ ...question, key: "b" });
  await waitFor(() => expect(shown()).toHaveLength(2));
  // waitFor repeats its callback, so "a" is asked for anew on each try until a third copy of the
  // message shows. The test therefore doesn't depend on the moment from which a repeated request
  // is accepted.
  await waitFor(() => {
    void dialogs.showConfirmation({ ...question, key: "a" });
    expect(shown().length).toBeGreaterThan(2);
  });
});

test("the terms of a hop's company are asked for until the user agrees", async () => {
  // A "profile" hop has no terms, so this resolves without a dialog.
  expect(await dialogs.askChainConsent("profile")).toBe(true);
  // Decline comes first because it stores nothing, so the next round has to ask again. After Agree
  // the stored consent would suppress the dialog.
  for (const [choice, isGiven] of [
    ["Decline", false],
    ["Agree", true],
  ] as const) {
    const asked = dialogs.askChainConsent("warp");
    fireEvent.click(await screen.findByText(choice));
    expect(await asked).toBe(isGiven);
    // Without this wait, the next round could find the button of the dialog that is still closing.
    await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());
  }
  // No dialog is answered here: the consent stored by Agree is enough. Consent is kept per
  // service, so the one for psiphon stays false.
  expect(await dialogs.askChainConsent("warp")).toBe(true);
  expect(app.read(Preferences.psiphonConsentGiven)).toBe(false);
});

test("a text from outside opens web pages and does nothing else", async () => {
  // Only the first link is to survive, although a space splits it; the script link, the image and
  // the raw HTML must not become elements that load or run something.
  const consent = `[terms] (https://a.example/t) [run](javascript:alert(1)) ![spy](https://a.example/p) <img src=x>`;
  void dialogs.showFreeProfileConsent({ title: "Free", consent });
  const dialog = await screen.findByRole("dialog");
  // Even the accepted link carries no href: it is found by its role and opens through the device,
  // here with the space key.
  expect(dialog.querySelectorAll("img, [href]")).toHaveLength(0);
  expect(screen.getAllByRole("link").map((link) => link.textContent)).toEqual(["terms"]);
  fireEvent.keyDown(screen.getByText("terms"), { key: " " });
  await vi.waitFor(() => expect(device.recorded.openedLinks).toEqual(["https://a.example/t"]));
});

test("suggestions follow the text, and give way to all others where it leaves no choice", async () => {
  void dialogs.showSettingInput({ title: "Protocol", value: "T", possibleValues: ["tls", "http", "quic"] });
  const field = await screen.findByRole("combobox");
  const offered = () => screen.getAllByRole("option").map((option) => option.textContent);
  fireEvent.keyDown(field, { key: "ArrowDown" });
  // Matching ignores case and position: "T" is found in "tls" and "http" but not in "quic".
  expect(offered()).toEqual(["tls", "http"]);
  fireEvent.change(field, { target: { value: "x" } });
  // Nothing matches "x", so the typed text is offered first, followed by the full list.
  expect(offered()).toEqual(["x", "tls", "http", "quic"]);
});
