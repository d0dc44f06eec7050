import { screen } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { expect, test } from "vitest";
import { renderForTest } from "../../../../../testing/render_for_test.tsx";
import { dialogNotifierProvider } from "../../../../core/router/dialog/dialog_notifier.ts";
import { ProviderContainer } from "../../../../core/state/container.ts";

test("a user name and a password are given by keyboard alone, as they were typed", async () => {
  const app = new ProviderContainer();
  renderForTest(app);
  const ask = (more: object) =>
    app
      .read(dialogNotifierProvider)
      ._show(() => import("./credentials_dialog.tsx"), { title: "", message: "", ...more });

  const user = userEvent.setup();
  const first = ask({});
  await screen.findByRole("dialog");
  await user.keyboard("{Enter}{Enter}"); // nothing to sign in with yet
  await user.click(screen.getByLabelText("User name"));
  await user.keyboard(" me@home {Enter}p: @ss {Enter}");
  expect(await first).toEqual({ username: " me@home ", password: "p: @ss " });

  const second = ask({ initialUsername: "me", error: "Wrong" });
  await screen.findByText("Wrong");
  await user.keyboard("pw{Enter}");
  expect(await second).toEqual({ username: "me", password: "pw" });
});
