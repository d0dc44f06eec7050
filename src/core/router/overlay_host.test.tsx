import Dialog from "@mui/material/Dialog";
import { act, fireEvent, screen, waitForElementToBeRemoved } from "@testing-library/react";
import { expect, test } from "vitest";
import { renderForTest } from "../../../testing/render_for_test.tsx";
import { ProviderContainer } from "../state/container.ts";
import { goBack } from "../widget/focus/back.ts";
import { type OverlayFrame, overlaysProvider } from "./overlays.ts";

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
  act(goBack);
  expect(await answers[2]).toBeUndefined();
  fireEvent.click(screen.getByText("second"));
  expect(await answers[1]).toBe("yes, second");
  await waitForElementToBeRemoved(screen.queryByText("second"));
  act(goBack);
  expect(await answers[0]).toBeUndefined();
});
