/*
 * Tests what surrounds the pages: the back key, arrow keys between page and rail, room for the
 * on-screen keyboard, the mirrored layout, and rest while the app is out of sight. The device's
 * side is read from device.recorded and changed through device.switches, and the rest is measured
 * in the browser itself. Window sizes matter here, since they decide the layout.
 */
import type { Locator } from "playwright-core";
import { expect } from "vitest";
import { browserTest, signedIn, startApp } from "./app.ts";

browserTest("the back key closes the dialog, then the sheet, then leads from page to page and out", async () => {
  const { device, addProfile, open } = await startApp(signedIn);
  await addProfile();
  const page = await open("/settings/general");
  const dialogs = page.locator("[role=dialog]"); // the covered ones, too
  const shown = () => page.getByRole("main").getAttribute("aria-label");
  await page.getByRole("button", { name: "Home", exact: true }).click();
  await page.getByRole("button", { name: "Quick settings" }).click();
  await page.getByRole("button", { name: "Customize", exact: true }).click();
  // The sheet of quick settings is one dialog, and the one for customizing lies over it. Each step
  // back must close just the upper one.
  await expect.poll(() => dialogs.count()).toBe(2);

  await page.goBack();
  await expect.poll(() => dialogs.count()).toBe(1);
  await page.goBack();
  await expect.poll(() => dialogs.count()).toBe(0);
  expect(await shown()).toBe("Home");

  await page.getByRole("button", { name: "Settings", exact: true }).click();
  await expect.poll(shown).toBe("General"); // as it was left
  // From here the way leads up, from General to Settings and then Home, not through the pages in
  // the order they were visited.
  await page.goBack();
  await expect.poll(shown).toBe("Settings");
  await page.goBack();
  await expect.poll(shown).toBe("Home");
  // So far the app hasn't been left. One more step back from Home opens the launcher.
  expect(device.recorded.openedScreens).toEqual([]);
  await page.goBack();
  await expect.poll(() => device.recorded.openedScreens).toEqual(["launcher"]);
  // The address stays at Home, so whoever returns to the app finds that page.
  await expect.poll(() => new URL(page.url()).pathname).toBe("/home");
});

browserTest("arrow keys lead from the page to the rail, and back to where they were", async () => {
  const { open } = await startApp(signedIn);
  const page = await open("/settings", { viewport: { width: 1000, height: 720 } });
  const isFocused = (name: string) =>
    page.getByRole("button", { name, exact: true }).evaluate((button) => button === document.activeElement);
  await page.getByRole("button", { name: "General", exact: true }).focus();

  await page.keyboard.press("ArrowLeft");
  expect(await isFocused("Settings")).toBe(true);
  await page.keyboard.press("ArrowDown");
  expect(await isFocused("Logs")).toBe(true);
  await page.keyboard.press("ArrowRight");
  // The focus in the rail has gone from Settings to Logs, but the page hasn't changed, and its
  // last focused button gets the focus back.
  expect(await isFocused("General")).toBe(true);
});

browserTest("a dialog's field stays in sight when the keyboard leaves it little room", async () => {
  const { open } = await startApp(signedIn);
  const page = await open("/settings/general", { viewport: { width: 640, height: 360 } });
  await page.getByRole("button", { name: "Connection test URL" }).click();
  const field = page.getByRole("dialog").getByRole("combobox");
  await field.waitFor();
  // The lower window stands for the space that an on-screen keyboard leaves.
  await page.setViewportSize({ width: 640, height: 200 });
  const isSeen = (input: HTMLElement) => {
    const { x, y, width, height } = input.getBoundingClientRect();
    // The input itself must be topmost at its centre. If something covers it this is another
    // element, and outside the window it is null.
    return document.elementFromPoint(x + width / 2, y + height / 2) === input;
  };
  await expect.poll(() => field.evaluate(isSeen)).toBe(true);
});

browserTest("Persian mirrors the layout, and the way in which pages come in", async () => {
  const { open } = await startApp({ ...signedIn, locale: "fa" });
  const page = await open("/settings/general", { viewport: { width: 1000, height: 720 } });
  const main = page.getByRole("main");
  // An element without a box gives NaN, and any comparison with NaN is false, so a missing part
  // fails the test.
  const start = async (part: Locator) => (await part.boundingBox())?.x ?? Number.NaN;
  expect(await start(page.getByRole("navigation"))).toBeGreaterThan(await start(main));

  // The page leaves towards the left.
  await page.emulateMedia({ reducedMotion: "no-preference" });
  // It is soon over, so the page itself looks out for it.
  const moves = await main
    .getByRole("button")
    .first()
    .evaluate(async (button: HTMLElement) => {
      // Clicking and watching share one call, as a round trip to the test could miss the short
      // animation. The loop ends when the expected value is seen, or after 100 frames.
      const seen = new Set<unknown>();
      button.click();
      for (let frame = 0; frame < 100 && !seen.has("-100%"); frame++) {
        // The promise hands its resolve function to requestAnimationFrame, so this waits for one
        // frame.
        await new Promise(requestAnimationFrame);
        for (const { effect } of document.getAnimations()) {
          // The last keyframe tells where the movement ends; -100% is one full width to the left.
          seen.add((effect as KeyframeEffect).getKeyframes().at(-1)?.translate);
        }
      }
      return [...seen];
    });
  expect(moves).toContain("-100%");
});

browserTest("nothing moves and no view keeps a timer while nobody sees the app", async () => {
  const { device, open } = await startApp(signedIn);
  const page = await open("/home");
  await page.getByRole("main").waitFor();
  await page.evaluate(() => {
    const style = "<style>@keyframes turn { to { rotate: 1turn } }</style>";
    // An endless animation is added so that there is certainly one to stop and to start again.
    document.querySelector("main")?.insertAdjacentHTML("beforeend", `${style}<b style="animation: turn 1s infinite">`);
    // The browser's own functions are kept, since the replacements below have the same names and
    // call them.
    const { setInterval, clearInterval } = window;
    const timers = new Set<unknown>();
    // The set knows just the timers started from here on, which includes those that a view starts
    // when the app is resumed.
    Object.assign(window, {
      timers,
      setInterval(...call: Parameters<typeof setInterval>) {
        const timer = setInterval(...call);
        if (Number(call[1]) <= 60_000) timers.add(timer); // longer ones are the services', which go on
        return timer;
      },
      clearInterval(timer: number) {
        timers.delete(timer);
        clearInterval(timer);
      },
    });
  });
  const busy = () =>
    page.evaluate(() => ({
      // The page's title moves with the scrolling instead of the time.
      animations: document
        .getAnimations()
        .filter(({ playState, timeline }) => playState === "running" && timeline === document.timeline).length,
      timers: (window as unknown as { timers: Set<unknown> }).timers.size,
    }));

  // The order matters: the app is hidden first, then has to start exactly one animation and one
  // timer again, and stop both when it is paused.
  for (const [lifecycle, expected] of [
    ["hidden", { animations: 0, timers: 0 }],
    ["resumed", { animations: 1, timers: 1 }],
    ["paused", { animations: 0, timers: 0 }],
  ] as const) {
    device.switches.turn({ lifecycle });
    await expect.poll(busy).toEqual(expected);
  }
});
