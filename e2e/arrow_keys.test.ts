/*
 * Checks in a real browser how arrow keys move the focus, and where it goes when the focused
 * element is disabled or removed. The gallery page is built once into a temporary folder and
 * served from there; each test then opens a page of its own on the shared browser. Expectations
 * name the focused element by its label, value or text.
 */
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { type Browser, chromium } from "playwright-core";
import { build, type PreviewServer, preview } from "vite";
import { afterAll, beforeAll, expect, test } from "vitest";
import { chromiumPath } from "./chromium.ts";

const gallery = "testing/gallery.html";
const folder = mkdtempSync(join(tmpdir(), "korvane-gallery-"));
let server: PreviewServer;
let browser: Browser;

// Without a Chromium the tests are skipped and nothing is built, so server and browser stay unset;
// the question marks in the cleanup allow for that.
beforeAll(async () => {
  if (!chromiumPath) return;
  const built = { outDir: folder, emptyOutDir: true, rolldownOptions: { input: gallery } };
  await build({ build: built, logLevel: "error" });
  // Port 0 lets the system choose a free port, so the address has to be read from resolvedUrls
  // afterwards.
  server = await preview({ build: built, preview: { port: 0 }, logLevel: "error" });
  browser = await chromium.launch({ executablePath: chromiumPath });
});
afterAll(async () => {
  await browser?.close();
  await server?.close();
  // The folder goes last, as the server delivers its files from it.
  rmSync(folder, { recursive: true });
});

async function openGallery() {
  const page = await browser.newPage({ viewport: { width: 1000, height: 720 } });
  await page.goto(`${server.resolvedUrls?.local[0]}${gallery}`);
  await page.locator("main").waitFor();
  return page;
}

test.skipIf(!chromiumPath)("a remote control reaches the page and the rail, and gets out of every field", async () => {
  const page = await openGallery();
  const press = async (...keys: string[]) => {
    for (const key of keys) await page.keyboard.press(`Arrow${key}`);
    return page.evaluate(async () => {
      await new Promise((resolve) => setTimeout(resolve)); // a field looks at its caret after the key
      const focused = document.activeElement as HTMLInputElement;
      return focused.ariaLabel || focused.value || focused.textContent;
    });
  };

  expect(await press("Down", "Down")).toBe("Theme modeSystem default"); // the first key finds the page's first row
  expect(await press("Left")).toBe("Home");
  expect(await press("Down")).toBe("Profiles");
  expect(await press("Right")).toBe("Theme modeSystem default");
  expect(await press("Right")).toBe("Show more"); // from anywhere on a long page

  await page.getByRole("button", { name: "Save", exact: true }).first().focus();
  expect(await press("Right")).toBe("Add");
  expect(await press("Left", "Left")).toBe("Home");

  const handles = page.getByRole("button", { name: "Drag to reorder" });
  await handles.last().focus();
  // One press for each handle: the last of them has to leave the topmost handle and land on "Add".
  expect(await press(...Array<string>(await handles.count()).fill("Up"))).toBe("Add"); // not the bar, which covers it

  const field = page.getByLabel("Name");
  await field.fill("ab");
  // The caret stands behind "ab" after filling. The first Left moves it between the letters, the
  // second to the start, and the third leaves the field for the rail.
  expect(await press("Left")).toBe("ab");
  expect(await press("Left", "Left")).toBe("Home");

  const slider = page.getByRole("slider");
  await slider.focus();
  // Left and Right belong to the slider's value, so Down is the way out of it.
  await press("Right");
  expect(await slider.inputValue()).toBe("41");
  expect(await press("Down")).toBe("ab");
});

test.skipIf(!chromiumPath)("the focus stays in its place when its button is disabled or goes", async () => {
  const page = await openGallery();
  const row = await page.locator("main").evaluateHandle((main) => {
    const row = main.appendChild(document.createElement("div"));
    row.innerHTML = "<button>One</button><button>Two</button><button>Three</button><button>Four</button>";
    return row;
  });
  /** Gives the text of what has the focus afterwards; that of the whole row while the row holds it. */
  const after = async (change: (row: HTMLElement) => unknown) => {
    await row.evaluate(change);
    return page.evaluate(() => document.activeElement?.textContent);
  };

  await page.getByRole("button", { name: "Two", exact: true }).focus();
  // A disabled button can't keep the focus, so the row takes it, and its text is that of the four
  // buttons together. Enabling the button hands the focus back.
  expect(await after((row) => row.children[1]?.toggleAttribute("disabled"))).toBe("OneTwoThreeFour");
  expect(await after((row) => row.children[1]?.toggleAttribute("disabled"))).toBe("Two");
  // Here an arrow key moves the focus to "Three" while "Two" is disabled, so enabling "Two" must
  // not pull it back.
  await after((row) => row.children[1]?.toggleAttribute("disabled"));
  await page.keyboard.press("ArrowRight");
  expect(await after((row) => row.children[1]?.toggleAttribute("disabled"))).toBe("Three"); // the user has moved on
  expect(await after((row) => row.children[2]?.remove())).toBe("Four");
  // With no button left the row itself holds the focus, until a new button appears in it and takes
  // over.
  expect(await after((row) => row.replaceChildren("Waiting"))).toBe("Waiting");
  expect(await after((row) => row.insertAdjacentHTML("beforeend", "<button>Again</button>"))).toBe("Again");

  await page.getByRole("button", { name: "Dialog", exact: true }).evaluate((opener) => {
    opener.focus();
    // The opener disappears just after its click, so the closing dialog can't return the focus to
    // it. The button "Sheet" has to get it instead.
    opener.addEventListener("click", () => setTimeout(() => opener.remove()));
  });
  await page.keyboard.press("Enter");
  await page.getByRole("dialog").getByRole("button", { name: "Cancel" }).press("Enter");
  await page.locator("main button:focus", { hasText: "Sheet" }).waitFor();
});
