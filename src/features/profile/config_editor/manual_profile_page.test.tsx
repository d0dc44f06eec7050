/*
 * Plays through building a profile by hand: saving without a name, saving without a proxy, adding
 * a Trojan entry, then a refused and a successful save. The page and its editor are the real ones,
 * while `Adder` stands in for the notifier that adds profiles. It holds each add open until the
 * test calls `finish`, so the test decides the outcome.
 */
import { act, screen, waitFor } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { expect, test, vi } from "vitest";
import { renderForTest } from "../../../../testing/render_for_test.tsx";
import { stub } from "../../../../testing/stub.ts";
import { english } from "../../../core/localization/translations.ts";
import { translationsProvider } from "../../../core/localization/translations_provider.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import { type AsyncValue, asyncData, asyncError, asyncLoading } from "../../../core/state/async_value.ts";
import { ProviderContainer } from "../../../core/state/container.ts";
import { AsyncNotifier } from "../../../core/state/notifier.ts";
import { addProfileNotifierProvider } from "../notifier/add_profile_notifier.ts";
import ManualProfilePage from "./manual_profile_page.tsx";

class Adder extends AsyncNotifier<boolean> {
  /**
   * Because the state is already true, a page that looked at it without waiting for its own add
   * would close too early.
   */
  build = () => true; // an earlier add has just succeeded
  /**
   * Does nothing until `addConfig` puts the resolver of its pending promise here, so a save has to
   * come before `finish`.
   */
  finish = (_: AsyncValue<boolean>) => {};
  addConfig = vi.fn(async (_config: string, _name: string) => {
    this.state = asyncLoading;
    this.state = await new Promise((finish) => {
      this.finish = finish;
    });
  });
}

test("a profile that was built proxy by proxy stays open until it could be added", async () => {
  const adder = new Adder();
  const app = new ProviderContainer({
    overrides: [stub(translationsProvider, () => english), addProfileNotifierProvider.overrideWith(() => adder)],
  });
  const toasts: string[] = [];
  app.read(inAppNotificationControllerProvider).toasts.subscribe(({ message }) => toasts.push(message));
  const close = vi.fn();
  renderForTest(app, <ManualProfilePage close={close} />);
  const user = userEvent.setup();
  const save = () => user.click(screen.getByRole("button", { name: "Save" }));
  await save();
  screen.getByText("Name is required");
  await user.type(screen.getByRole("textbox", { name: "Name" }), " Home ");
  await save();
  // One toast after two saves: the first stopped at the missing name and never got to the check
  // for proxies.
  expect(toasts).toEqual(["Add at least one proxy first."]);

  await user.click(screen.getByRole("button", { name: "Add proxy" }));
  await user.click(await screen.findByText("Trojan"));
  await user.type(await screen.findByRole("textbox", { name: "server" }), "a.example");
  await user.click(screen.getByRole("button", { name: "Done" }));
  await waitFor(() => expect(screen.queryByText("New Trojan")).toBeNull());

  // The check at the start of the second round proves that the refused add left the page open.
  for (const outcome of [asyncError<boolean>(new Error("refused")), asyncData(true)]) {
    expect(close).not.toHaveBeenCalled();
    await save();
    await act(async () => adder.finish(outcome));
  }
  expect(close).toHaveBeenCalledOnce();
  const [config = "", name] = adder.addConfig.mock.lastCall ?? [];
  // The blanks typed around the name are gone.
  expect(name).toBe("Home");
  expect(JSON.parse(config)).toEqual({
    outbounds: [{ type: "trojan", tag: "trojan-out", server: "a.example", server_port: 1080, password: "" }],
    endpoints: [],
  });
});
