import ListItemButton from "@mui/material/ListItemButton";
import Switch from "@mui/material/Switch";
import { fireEvent, render, screen } from "@testing-library/react";
import { afterEach, beforeEach, expect, it, test, vi } from "vitest";
import { createDevice, type DevelopmentDevice } from "../../../host/device/create_device.ts";
import { startForTest } from "../../../testing/start_for_test.ts";
import { overlaysProvider } from "../../core/router/overlays.ts";
import type { ProviderContainer } from "../../core/state/container.ts";
import { ProviderScope } from "../../core/state/react.tsx";
import { ShortcutWrapper } from "./shortcut_wrapper.tsx";

let device: DevelopmentDevice;
let app: ProviderContainer;
const tapped = vi.fn();
beforeEach(async () => {
  tapped.mockClear();
  device = createDevice();
  app = await startForTest(device.connect());
  render(
    <ProviderScope container={app}>
      <ShortcutWrapper>
        <button type="button" onClick={tapped} />
        <ListItemButton role="link" onClick={tapped} />
        <Switch onChange={tapped} />
        <input />
      </ShortcutWrapper>
    </ProviderScope>,
  );
});
afterEach(async () => {
  app.dispose();
  await device.close();
});

it.each([
  ["Select", "button"],
  ["Select", "link"],
  ["Select", "switch"],
  ["Enter", "link"],
  ["Enter", "switch"],
])("the key %s activates a %s once", (key, role) => {
  fireEvent.keyDown(screen.getByRole(role), { key });
  expect(tapped).toHaveBeenCalledOnce();
});

test("a profile is pasted anywhere but into a text", async () => {
  const show = vi.spyOn(app.read(overlaysProvider), "show");
  fireEvent.keyDown(screen.getByRole("textbox"), { key: "v", code: "KeyV", ctrlKey: true });
  fireEvent.keyDown(document.body, { key: "V", code: "KeyV", ctrlKey: true, shiftKey: true });
  fireEvent.keyDown(document.body, { key: "ر", code: "KeyV", metaKey: true });
  await expect.poll(() => show.mock.calls.length).toBe(1);
});
