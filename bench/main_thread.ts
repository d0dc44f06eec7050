import type { Page } from "playwright-core";

/** What the page's thread did while the action ran. */
export async function watchThread(page: Page, action: () => Promise<unknown>) {
  const session = await page.context().newCDPSession(page);
  await session.send("Performance.enable");
  const clocks = async () => {
    const { metrics } = await session.send("Performance.getMetrics");
    const seconds = (name: string) => metrics.find((metric) => metric.name === name)?.value ?? Number.NaN;
    return { now: seconds("Timestamp"), busy: seconds("TaskDuration") };
  };
  const tasks = await page.evaluateHandle(() => {
    const durations: number[] = [];
    new PerformanceObserver((list) => durations.push(...list.getEntries().map(({ duration }) => duration))).observe({
      type: "longtask",
    });
    return durations;
  });
  const start = await clocks();
  await action();
  const end = await clocks();
  return {
    /** Of the time, from 0 to 1. */
    share: (end.busy - start.busy) / (end.now - start.now),
    /** In milliseconds. The browser tells only of tasks from 50 on, so 50 means at most that. */
    longestTask: Math.max(50, ...(await tasks.jsonValue())),
  };
}

/** How many frames the page's own thread drew while the action ran. Without it, rows that scroll in stay blank. */
export async function framesPerSecond(page: Page, action: () => Promise<unknown>) {
  // As a text, since the loader adds a helper to named functions that the page doesn't have.
  const counter = await page.evaluateHandle<{ frames: number; start: number }>(`{
    const counter = { frames: 0, start: performance.now() };
    const count = () => requestAnimationFrame(() => count(counter.frames++));
    count();
    counter;
  }`);
  await action();
  return counter.evaluate(({ frames, start }) => Math.round((1000 * frames) / (performance.now() - start)));
}
