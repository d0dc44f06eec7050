import { act, render, screen } from "@testing-library/react";
import { StrictMode, useEffect } from "react";
import { beforeEach, expect, test, vi } from "vitest";
import { ProviderContainer } from "./container.ts";
import { Notifier } from "./notifier.ts";
import { Offstage } from "./offstage.tsx";
import { notifierProvider } from "./provider.ts";
import { ProviderScope, useWatch } from "./react.tsx";

const made = vi.fn();
const drawn = vi.fn();
beforeEach(() => void vi.clearAllMocks());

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

function Page({ effects }: { effects: string[] }) {
  useEffect(() => {
    effects.push("on");
    return () => void effects.push("off");
  }, [effects]);
  return <Line />;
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

test("a view out of sight rests, and finds the state again that it left", async () => {
  const container = new ProviderContainer();
  const effects: string[] = [];
  const show = (isHidden: boolean) => (
    <ProviderScope container={container}>
      <Offstage isHidden={isHidden}>
        <Page effects={effects} />
      </Offstage>
    </ProviderScope>
  );
  const pause = () => act(() => new Promise((resolve) => setTimeout(resolve, 5)));
  const view = render(show(false));
  act(() => container.read(speed.notifier).set(7, 7));
  made.mockClear();
  view.rerender(show(true));
  await pause();
  drawn.mockClear();
  act(() => container.read(speed.notifier).set(8, 8));
  expect(effects).toEqual(["on", "off"]);
  view.rerender(show(false));
  await pause();
  expect(screen.getByText("8")).toBeVisible();
  expect(made).not.toHaveBeenCalled();

  view.rerender(show(true));
  view.unmount();
  await pause();
  container.read(speed);
  expect(made).toHaveBeenCalledTimes(1); // nobody kept it any longer
});
