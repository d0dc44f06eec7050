import { act, render, screen } from "@testing-library/react";
import { StrictMode } from "react";
import { expect, test, vi } from "vitest";
import { ProviderContainer } from "./container.ts";
import { Notifier } from "./notifier.ts";
import { notifierProvider } from "./provider.ts";
import { ProviderScope, useWatch } from "./react.tsx";

const made = vi.fn();
const drawn = vi.fn();

class Speed extends Notifier<{ up: number; down: number }> {
  build() {
    made();
    return { up: 1, down: 1 };
  }
  set(up: number, down: number) {
    this.state = { up, down };
  }
}
const speed = notifierProvider(() => new Speed(), { disposeDelay: 0 });

function Line() {
  const list = useWatch(speed, ({ up }) => [up]);
  drawn();
  return <p>{list.join()}</p>;
}

test("a view keeps the state alive that it shows, and is drawn again for its own part alone", async () => {
  const container = new ProviderContainer();
  const view = render(
    <StrictMode>
      <ProviderScope container={container}>
        <Line />
      </ProviderScope>
    </StrictMode>,
  );
  await act(async () => {});
  drawn.mockClear();
  act(() => container.read(speed.notifier).set(1, 9));
  expect(drawn).not.toHaveBeenCalled();
  act(() => container.read(speed.notifier).set(2, 9));
  expect(screen.getByText("2")).toBeTruthy();
  view.unmount();
  expect(made).toHaveBeenCalledTimes(1);
});
