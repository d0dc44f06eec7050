import type { Browser, Page } from "playwright-core";

/** A page of its own context on a cheap phone: a small screen, and a processor four times slower than this machine's. */
export async function newSlowPhone(browser: Browser): Promise<Page> {
  const page = await browser.newPage({ viewport: { width: 390, height: 844 }, hasTouch: true });
  const session = await page.context().newCDPSession(page);
  await session.send("Emulation.setCPUThrottlingRate", { rate: 4 });
  return page;
}
