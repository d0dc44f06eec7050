import { setTimeout as pass } from "node:timers/promises";
import type { Page } from "playwright-core";
import { chromiumPath } from "../e2e/chromium.ts";
import { framesPerSecond, watchThread } from "./main_thread.ts";
import { inPhoneApp, median } from "./phone_app.ts";

const many = 5000;
const few = 50;
/** The first test of the many is over within this time. */
const firstTest = 10_000;

/** What thousands of proxies cost a slow phone. */
export async function manyProxies() {
  if (!chromiumPath) return console.log("many proxies: not measured without Chromium");
  const runs = [];
  for (let round = 0; round < 3; round++) {
    runs.push({ few: await connectAndOpen(few), many: await connectAndOpen(many), frames: await scroll() });
  }
  const [ours, yardstick] = [median(runs, ({ many }) => many.share), median(runs, ({ few }) => few.share)];
  console.log(
    `home page while ${many} proxies are first tested, slowed: ${(ours / yardstick).toFixed(2)} × the share of the ` +
      `thread with ${few} (${Math.round(100 * ours)} % against ${Math.round(100 * yardstick)} %)`,
  );
  console.log(
    `opening the proxies page, slowed: longest task ${median(runs, ({ many }) => many.longestTask)} ms with ${many} ` +
      `proxies, ${median(runs, ({ few }) => few.longestTask)} ms with ${few}`,
  );
  console.log(
    `scrolling ${many} proxies, slowed: ${median(runs, ({ frames }) => frames.whileTested)} frames a second while ` +
      `they are tested, ${median(runs, ({ frames }) => frames.afterwards)} afterwards`,
  );
}

/** The thread's share while the proxies are first tested, and its longest task when their page is opened after that. */
const connectAndOpen = (proxies: number) =>
  inPhoneApp({ proxies }, async (page) => {
    await connect(page);
    const { share } = await watchThread(page, () => pass(firstTest));
    const open = await tapOn(page, "Active proxy");
    const { longestTask } = await watchThread(page, async () => {
      await open();
      await pass(5000);
    });
    if (!(await page.getByText(`/ ${proxies}`).isVisible())) throw new Error("the list did not come while measured");
    return { share, longestTask };
  });

/** Frames a second, while the proxies are first tested and after that. */
const scroll = () =>
  inPhoneApp({ proxies: many }, async (page) => {
    await connect(page);
    await (await tapOn(page, "Active proxy"))();
    const picking = page.getByText("left to test…");
    await picking.waitFor();
    const whileTested = await fling(page);
    await picking.waitFor({ state: "detached" });
    await pass(1000);
    return { whileTested, afterwards: await fling(page) };
  });

/** Goes down by 6,000 pixels in three seconds. */
async function fling(page: Page) {
  const session = await page.context().newCDPSession(page);
  const place = () => page.locator("main:visible").evaluate(({ scrollTop }) => scrollTop);
  const start = await place();
  const gesture = { x: 150, y: 500, yDistance: -6000, speed: 2000, gestureSourceType: "mouse" } as const;
  const frames = await framesPerSecond(page, () => session.send("Input.synthesizeScrollGesture", gesture));
  if ((await place()) - start < 5000) throw new Error("the list did not scroll");
  return frames;
}

const connect = async (page: Page) => (await tapOn(page, "Tap to connect"))();

/** Looks for the button beforehand: the driver's search runs on the thread that is measured. */
async function tapOn(page: Page, name: string) {
  const box = await page.getByRole("main").getByRole("button", { name }).boundingBox();
  if (!box) throw new Error(`"${name}" is not seen`);
  return () => page.touchscreen.tap(box.x + box.width / 2, box.y + box.height / 2);
}
