import { act, fireEvent, screen, waitFor } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { useState } from "react";
import { expect, test, vi } from "vitest";
import { renderForTest } from "../../../../testing/render_for_test.tsx";
import { stub } from "../../../../testing/stub.ts";
import { parseJson } from "../../../core/json/parse_json.ts";
import { writeJson } from "../../../core/json/write_json.ts";
import { english } from "../../../core/localization/translations.ts";
import { translationsProvider } from "../../../core/localization/translations_provider.ts";
import {
  inAppNotificationControllerProvider,
  type Toast,
} from "../../../core/notification/in_app_notification_controller.ts";
import { ProviderContainer } from "../../../core/state/container.ts";
import { goBack } from "../../../core/widget/focus/back.ts";
import { ConfigEditor } from "./config_editor.tsx";

const entry = (tag: string, more = "") => `{"type":"socks","tag":"${tag}","server":"s","server_port":1${more}}`;
const config = (...entries: string[]) => `{"b":1,"10":2,"n":9007199254740993,"outbounds":[${entries}]}`;

const indented = (text: string) => writeJson(parseJson(text), 2);

let latest: string;
function Page() {
  const [text, setText] = useState(config(entry("A", ',"detour":"C"'), entry("B"), entry("C")));
  latest = text;
  return (
    <div style={{ overflowY: "auto" }}>
      <ConfigEditor config={text} onChanged={setText} />
    </div>
  );
}

function open() {
  const app = new ProviderContainer({
    overrides: [stub(translationsProvider, () => english)],
  });
  const toasts: Toast[] = [];
  app.read(inAppNotificationControllerProvider).toasts.subscribe((toast) => toasts.push(toast));
  vi.spyOn(HTMLElement.prototype, "clientHeight", "get").mockReturnValue(800); // only rows in sight are drawn
  renderForTest(app, <Page />);
  return { toasts, user: userEvent.setup() };
}

test("a removed proxy comes back into its place, whatever was edited meanwhile", async () => {
  const { toasts, user } = open();
  await user.click(await screen.findByRole("button", { name: "Remove B" }));

  await user.click(screen.getByRole("button", { name: "C" }));
  const name = await screen.findByRole("textbox", { name: "Name" });
  await user.clear(name);
  await user.type(name, "A");
  act(goBack);
  await user.click(await screen.findByRole("button", { name: "Cancel" }));
  await waitFor(() => expect(screen.queryByText("Discard changes?")).toBeNull());
  await user.click(screen.getByRole("button", { name: "Done" }));
  screen.getByText("Another proxy already has this name.");
  await user.type(name, "2");
  await user.click(screen.getByRole("button", { name: "Done" }));
  await waitFor(() => expect(latest).toBe(indented(config(entry("A", ',"detour":"A2"'), entry("A2")))));

  act(() => toasts[0]?.action?.onTap());
  expect(latest).toBe(indented(config(entry("A", ',"detour":"A2"'), entry("B"), entry("A2"))));
});

test("Done keeps what was typed as JSON, once it parses", async () => {
  const { user } = open();
  await user.click(await screen.findByRole("button", { name: "B" }));
  await user.click(await screen.findByRole("button", { name: "JSON" }));
  const typed = entry("B", ',"username":"me"');
  for (const value of [typed.slice(0, -1), typed]) {
    fireEvent.change(screen.getByRole("textbox", { name: "JSON" }), { target: { value } });
    await user.click(screen.getByRole("button", { name: "Done" }));
  }
  await waitFor(() => expect(latest).toBe(indented(config(entry("A", ',"detour":"C"'), typed, entry("C")))));
});
