/*
 * Checks how `Overlays.show` and `OverlayHost` work together: what closes an overlay, what its
 * promise resolves with, and what survives an error. The tests call `show` on the provider's
 * instance, act on the drawn elements by clicks or `goBack`, and then await the promises. Changes
 * to the overlays run inside `act`, so that React has drawn them before the next line looks.
 */
import Dialog from "@mui/material/Dialog";
import { act, fireEvent, screen, waitForElementToBeRemoved } from "@testing-library/react";
import { type ReactNode, useEffect } from "react";
import { expect, test, vi } from "vitest";
import { renderForTest } from "../../../testing/render_for_test.tsx";
import { appCrashStore } from "../crash/app_crash_store.ts";
import { ProviderContainer } from "../state/container.ts";
import { goBack } from "../widget/focus/back.ts";
import { type OverlayFrame, overlaysProvider } from "./overlays.ts";

/**
 * The host's `remove` arrives as `onExited` and has to reach the dialog's transition, or a closed
 * overlay would stay in the list.
 */
const Frame: OverlayFrame = ({ onExited, ...props }) => <Dialog slotProps={{ transition: { onExited } }} {...props} />;

test("overlays close from the top down, each with the answer of its own", async () => {
  const app = new ProviderContainer();
  const ask = (question: string) =>
    app.read(overlaysProvider).show<string>(Frame, (close) => (
      <button type="button" onClick={() => close(`yes, ${question}`)}>
        {question}
      </button>
    ));
  expect(await ask("before there is a page")).toBeUndefined();

  renderForTest(app);
  const answers: Promise<unknown>[] = [];
  act(() => void answers.push(ask("first"), ask("second"), ask("third")));
  // With `detail: 2` inside the 300 ms of `openingTime`, the click is stopped in the capture
  // phase, before the button gets it. Otherwise `answers[2]` would be "yes, third".
  fireEvent.click(screen.getByText("third"), { detail: 2 }); // a double tap that opened it
  act(goBack);
  expect(await answers[2]).toBeUndefined();
  fireEvent.click(screen.getByText("second"));
  expect(await answers[1]).toBe("yes, second");
  await waitForElementToBeRemoved(screen.queryByText("second"));
  act(goBack);
  expect(await answers[0]).toBeUndefined();
});

const Failing = (): ReactNode => {
  throw new Error("no way to draw this");
};

test("what fails to render leaves the page as it is, is reported, and still gives an answer", async () => {
  vi.spyOn(console, "error").mockImplementation(() => {}); // React tells it, too
  const record = vi.spyOn(appCrashStore, "record");
  const app = new ProviderContainer();
  renderForTest(app, "page");
  const answers: Promise<unknown>[] = [];
  const ask = (frame: OverlayFrame, content: ReactNode) =>
    act(() => void answers.push(app.read(overlaysProvider).show(frame, () => content)));

  ask(Frame, <Failing />);
  fireEvent.click(screen.getByText("Close"));
  // Here the frame itself throws, so there is no Close button as above: the host's outer boundary
  // closes the overlay, which resolves it with undefined, and removes it.
  ask(Failing, "content");
  expect(await Promise.all(answers)).toEqual([undefined, undefined]);
  screen.getByText("page");
  expect(record).toHaveBeenCalledTimes(2);
});

const FailingAtTheEnd = ({ children }: { children: ReactNode }) => {
  useEffect(
    () => () => {
      throw new Error("no way to end this");
    },
    [],
  );
  return children;
};

test("what fails while it is taken down leaves the page and the other overlays", async () => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  const app = new ProviderContainer();
  renderForTest(app, "page");
  for (const name of ["first", "second"]) {
    act(() => void app.read(overlaysProvider).show(Frame, () => <FailingAtTheEnd>{name}</FailingAtTheEnd>));
  }
  // Back closes the topmost first. Finding "first" in the second round shows that the error of
  // "second" did not take it along.
  for (const name of ["second", "first"]) {
    screen.getByText(name);
    act(goBack);
    await waitForElementToBeRemoved(screen.queryByText(name));
    screen.getByText("page");
  }
});
