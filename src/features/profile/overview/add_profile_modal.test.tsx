import { act, screen, waitFor } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { beforeEach, expect, test, vi } from "vitest";
import { renderForTest } from "../../../../testing/render_for_test.tsx";
import { stub } from "../../../../testing/stub.ts";
import { english } from "../../../core/localization/translations.ts";
import { translationsProvider } from "../../../core/localization/translations_provider.ts";
import { bottomSheetsNotifierProvider } from "../../../core/router/bottom_sheets/bottom_sheets_notifier.ts";
import { type AsyncValue, asyncData, asyncError, asyncLoading } from "../../../core/state/async_value.ts";
import { ProviderContainer } from "../../../core/state/container.ts";
import { AsyncNotifier } from "../../../core/state/notifier.ts";
import { addProfileNotifierProvider } from "../notifier/add_profile_notifier.ts";

const asked = vi.fn();

class Adder extends AsyncNotifier<boolean> {
  build = () => false;
  /**
   * Goes to loading at once, as an add that has started, so the next sheet in the queue has to
   * wait until the test ends this one.
   */
  addClipboard = (text: string) => {
    asked(text);
    this.state = asyncLoading;
  };
  addManual = asked;
  /**
   * Wrapped in act, so that React has rendered the new state before the next check.
   */
  become = (state: AsyncValue<boolean>) =>
    act(() => {
      this.state = state;
    });
}

let adder: Adder;
let app: ProviderContainer;
beforeEach(() => {
  asked.mockClear();
  adder = new Adder();
  app = new ProviderContainer({
    overrides: [stub(translationsProvider, () => english), addProfileNotifierProvider.overrideWith(() => adder)],
  });
  // Listening before any sheet is open gets the adder ready: the second test sets its state first
  // and opens the sheets afterwards.
  app.listen(addProfileNotifierProvider, () => {});
});

test("what was typed for a profile is kept until the profile is there", async () => {
  renderForTest(app);
  const user = userEvent.setup();
  const closed = app.read(bottomSheetsNotifierProvider).showAddProfile();
  await user.click(await screen.findByText("Manually"));
  // With both fields empty, the press gives two messages and no add.
  await user.click(screen.getByRole("button", { name: "Add" }));
  screen.getByText("Name is required");
  screen.getByText("Invalid URL");
  expect(asked).not.toHaveBeenCalled();

  await user.type(screen.getByLabelText("Name"), " Home ");
  await user.type(screen.getByLabelText("URL"), "https://sub.example/a ");
  await user.click(screen.getByRole("button", { name: "Add" }));
  // The blanks around the name and the link are gone from what is sent, but the field itself still
  // has " Home " after the failure below.
  expect(asked.mock.lastCall).toEqual(["https://sub.example/a", { name: "Home", isAutoUpdateDisable: false }]);
  await adder.become(asyncLoading);
  screen.getByText("Adding profile…");
  await adder.become(asyncError(new Error("no answer")));
  expect(screen.getByLabelText("Name")).toHaveValue(" Home ");
  await adder.become(asyncData(true));
  await closed;
});

test("sheets that open during an add wait for their turns, and each closes with its own add", async () => {
  renderForTest(app);
  const closed: string[] = [];
  // An add that belongs to neither sheet is running before they open.
  await adder.become(asyncLoading);
  for (const url of ["a:b", "c:d"]) {
    void app
      .read(bottomSheetsNotifierProvider)
      .showAddProfile({ url })
      .then(() => closed.push(url));
  }
  await waitFor(() => expect(screen.getAllByText("Adding profile…")).toHaveLength(2));
  expect(asked).not.toHaveBeenCalled();

  await adder.become(asyncData(true));
  // This success is that of the earlier add: it lets "a:b" start but closes no sheet.
  await waitFor(() => expect([asked.mock.calls, closed]).toEqual([[["a:b"]], []]));
  await adder.become(asyncData(true));
  // The second success is that of "a:b", so its sheet closes and "c:d" gets its turn; the third
  // one closes the last sheet.
  await waitFor(() => expect([asked.mock.calls, closed]).toEqual([[["a:b"], ["c:d"]], ["a:b"]]));
  await adder.become(asyncData(true));
  await waitFor(() => expect(closed).toEqual(["a:b", "c:d"]));
});
