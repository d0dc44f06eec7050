/*
 * Tests the toast host together with the real controller: how long a toast stands, what replaces
 * it, and what happens when one can't be rendered. The first test drives fake timers, so its waits
 * are exact seconds.
 */
import { act, fireEvent, render, screen } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { ProviderContainer } from "../state/container.ts";
import { ProviderScope } from "../state/react.tsx";
import { inAppNotificationControllerProvider } from "./in_app_notification_controller.ts";
import { SnackBarHost } from "./snack_bar_host.tsx";

test("the latest toast stands until its time is up, and its action runs once", () => {
  vi.useFakeTimers();
  const container = new ProviderContainer();
  const toasts = container.read(inAppNotificationControllerProvider);
  // No host is mounted yet, so nobody subscribes and this toast must not turn up later.
  toasts.showInfoToast("too early");
  render(
    <ProviderScope container={container}>
      <SnackBarHost>page</SnackBarHost>
    </ProviderScope>,
  );
  const wait = (seconds: number) => act(() => vi.advanceTimersByTime(seconds * 1000));
  expect(screen.queryByRole("alert")).toBeNull();

  act(() => toasts.showErrorToast("failed"));
  wait(3);
  act(() => toasts.showInfoToast("better"));
  // Six seconds after "failed", its 4 seconds are over, but "better" has had only 3 of its own.
  wait(3);
  expect(screen.getByRole("alert")).toHaveTextContent("better");
  wait(1);
  wait(1); // it goes out
  expect(screen.queryByRole("alert")).toBeNull();

  const undo = vi.fn();
  act(() => toasts.showSuccessToast("deleted", { label: "Undo", onTap: undo }));
  // A toast with an action stands for 8 seconds, so after 7 its button is still there.
  wait(7);
  const button = screen.getByText("Undo");
  fireEvent.click(button);
  // The closing toast is still in the document, so this click reaches the handler, which must
  // ignore it.
  fireEvent.click(button);
  expect(undo).toHaveBeenCalledTimes(1);
  wait(1);
  expect(screen.queryByRole("alert")).toBeNull();
  vi.useRealTimers();
});

test("a toast that fails to render takes neither the page nor the next toast along", () => {
  vi.spyOn(console, "error").mockImplementation(() => {}); // React tells it, too
  const container = new ProviderContainer();
  const toasts = container.read(inAppNotificationControllerProvider);
  render(
    <ProviderScope container={container}>
      <SnackBarHost>page</SnackBarHost>
    </ProviderScope>,
  );
  // React throws on a plain object as a child, which makes the toast fail while rendering.
  const noText = {} as string;
  for (const message of [noText, noText, "better"]) act(() => toasts.showInfoToast(message));
  expect(screen.getByRole("alert")).toHaveTextContent("better");
  screen.getByText("page");
});
