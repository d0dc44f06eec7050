import { act, screen, waitFor } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { expect, test, vi } from "vitest";
import { english } from "../../../core/localization/translations.ts";
import { translationsProvider } from "../../../core/localization/translations_provider.ts";
import { bottomSheetsNotifierProvider } from "../../../core/router/bottom_sheets/bottom_sheets_notifier.ts";
import { renderForTest } from "../../../core/start_up/render_for_test.tsx";
import { type AsyncValue, asyncData, asyncError, asyncLoading } from "../../../core/state/async_value.ts";
import { ProviderContainer } from "../../../core/state/container.ts";
import { AsyncNotifier } from "../../../core/state/notifier.ts";
import { addProfileNotifierProvider } from "../notifier/add_profile_notifier.ts";

const asked = vi.fn();

class Adder extends AsyncNotifier<boolean> {
  build = () => false;
  addClipboard = asked;
  addManual = asked;
  become = (state: AsyncValue<boolean>) =>
    act(() => {
      this.state = state;
    });
}

const adder = new Adder();
const app = new ProviderContainer({
  overrides: [
    translationsProvider.overrideWith(() => ({ build: () => english })),
    addProfileNotifierProvider.overrideWith(() => adder),
  ],
});

test("what was typed for a profile is kept until the profile is there", async () => {
  renderForTest(app);
  const user = userEvent.setup();
  const closed = app.read(bottomSheetsNotifierProvider).showAddProfile();
  await user.click(await screen.findByText("Manually"));
  await user.click(screen.getByRole("button", { name: "Add" }));
  screen.getByText("Name is required");
  screen.getByText("Invalid URL");
  expect(asked).not.toHaveBeenCalled();

  await user.type(screen.getByLabelText("Name"), " Home ");
  await user.type(screen.getByLabelText("URL"), "https://sub.example/a ");
  await user.click(screen.getByRole("button", { name: "Add" }));
  expect(asked.mock.lastCall).toEqual(["https://sub.example/a", { name: "Home", isAutoUpdateDisable: false }]);
  await adder.become(asyncLoading);
  screen.getByText("Adding profile…");
  await adder.become(asyncError(new Error("no answer")));
  expect(screen.getByLabelText("Name")).toHaveValue(" Home ");
  await adder.become(asyncData(true));
  await closed;
});

test("a sheet that opens during an add only shows it", async () => {
  renderForTest(app);
  asked.mockClear();
  const open = (url: string) => app.read(bottomSheetsNotifierProvider).showAddProfile({ url });
  await adder.become(asyncLoading);
  const first = open("a:b");
  await screen.findByText("Adding profile…");
  await adder.become(asyncData(true));
  await first;
  const second = open("c:d");
  await waitFor(() => expect(asked.mock.calls).toEqual([["c:d"]]));
  await adder.become(asyncData(false));
  await adder.become(asyncData(true));
  await second;
});
