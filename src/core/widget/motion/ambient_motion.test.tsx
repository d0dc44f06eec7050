import { act, render, screen } from "@testing-library/react";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { AmbientClock } from "./ambient_clock.ts";
import { AmbientLoop } from "./ambient_loop.tsx";
import { allowAmbientMotion, seeLifecycle, seeWindow, wakeAmbientMotion } from "./ambient_motion.ts";
import { FrameLoad } from "./frame_load.ts";

beforeEach(() => {
  vi.useFakeTimers();
  seeLifecycle("resumed");
});
afterEach(() => {
  allowAmbientMotion(false);
  vi.useRealTimers();
});

test("one timer at the shortest interval ticks all, and none runs unseen or without subscribers", () => {
  const slow = vi.fn();
  const fast = vi.fn();
  const countTicks = () => {
    slow.mockClear();
    fast.mockClear();
    vi.advanceTimersByTime(1000);
    expect(slow.mock.calls.length).toBe(fast.mock.calls.length);
    return fast.mock.calls.length;
  };
  const ends = [AmbientClock.subscribe(50, slow), AmbientClock.subscribe(33, fast)];
  expect(countTicks()).toBeGreaterThan(28);
  seeLifecycle("hidden");
  expect(countTicks()).toBe(0);
  expect(vi.getTimerCount()).toBe(0);
  seeLifecycle("resumed");
  seeWindow(true);
  expect(countTicks()).toBe(0);
  seeLifecycle("resumed"); // the window came back without saying so
  expect(countTicks()).toBeGreaterThan(28);
  for (const end of ends) end();
  vi.advanceTimersByTime(100);
  expect(vi.getTimerCount()).toBe(0);
});

test("a decoration moves for ten seconds after the latest event, as long as it may", () => {
  render(<AmbientLoop period={1000} still="still" moving="moving" />);
  const shows = (form: string) => expect(screen.getByText(form)).toBeInTheDocument();
  const wait = (seconds: number) => act(() => vi.advanceTimersByTime(seconds * 1000));
  shows("still");
  act(wakeAmbientMotion); // not allowed yet
  shows("still");
  act(() => allowAmbientMotion(true));
  wait(9);
  shows("moving");
  act(wakeAmbientMotion);
  wait(9);
  shows("moving");
  act(() => allowAmbientMotion(true)); // no news, no wake
  wait(1);
  shows("still");
  act(wakeAmbientMotion);
  act(() => allowAmbientMotion(false));
  shows("still");
  act(wakeAmbientMotion);
  shows("still");
});

test("dear frames slow the ticks down at once, cheap ones speed them up after three seconds", () => {
  const load = new FrameLoad();
  let now = 0;
  const drawFor = (seconds: number, cost: number) => {
    for (const end = now + seconds * 1000; now <= end; now += 100) load.add(cost, now);
    return load.interval.value;
  };
  load.add(25, 0);
  expect(load.interval.value).toBe(50); // 25 ms is more than 60 % of 33
  expect(drawFor(2, 35)).toBe(66);
  expect(drawFor(20, 80)).toBe(100);
  expect(drawFor(20, 21)).toBe(100); // 21 ms is more than 30 % of 66
  expect(drawFor(2, 1)).toBe(100);
  load.add(400, now); // one dear frame starts the wait anew
  expect(drawFor(3, 1)).toBe(100);
  expect(drawFor(30, 1)).toBe(33);
});
