import { spawn } from "node:child_process";
import { once } from "node:events";
import { cpSync, mkdtempSync, readdirSync, readFileSync, rmSync, symlinkSync } from "node:fs";
import { tmpdir } from "node:os";
import { join, resolve } from "node:path";
import { createInterface } from "node:readline";
import { expect, onTestFinished } from "vitest";
import { browserTest, openPage } from "./app.ts";

browserTest("the README's command starts an app in which a newcomer gets connected", { timeout: 180_000 }, async () => {
  const url = await startInNewCheckout();

  const controlPage = await (await openPage(`${url}/device`)).locator("body").innerText();
  const [, password = ""] = /the password (\w+)/.exec(controlPage) ?? [];
  const [email = ""] = /\S+@larkfell\.example/.exec(controlPage) ?? [];

  const page = await openPage(url, { locale: "en-US" });
  const tap = (name: string) => page.getByRole("button", { name, exact: true }).tap();
  await tap("Start");
  await page.locator("[type=email]").fill(email);
  await page.locator("[type=password]").fill(password);
  await page.keyboard.press("Enter");
  await tap("Tap to connect");
  await page.getByRole("button", { name: "Connected", exact: true }).waitFor();

  // A module of the page, one of a worker, a font and the flags each reach the build in a way of their own.
  const notices = await (await fetch(`${url}/licences.txt`)).text();
  for (const name of ["react", "@peculiar/x509", "@fontsource-variable/vazirmatn", "flag-icons"]) {
    expect(notices).toContain(`\n${name} `);
  }
});

/** Runs the command in a copy of the checkout, so that a developer's own `data/` is left alone. Returns the address. */
async function startInNewCheckout(): Promise<string> {
  const [, command = ""] = /^npm ci && (.+?) +# prints the address/m.exec(readFileSync("README.md", "utf8")) ?? [];
  const folder = mkdtempSync(join(tmpdir(), "korvane-checkout-"));
  const notCopied = [".git", "node_modules", "data", "dist"];
  for (const entry of readdirSync(".").filter((entry) => !notCopied.includes(entry))) {
    cpSync(entry, join(folder, entry), { recursive: true, verbatimSymlinks: true });
  }
  symlinkSync(resolve("node_modules"), join(folder, "node_modules"));

  const app = spawn(command, {
    cwd: folder,
    env: { ...process.env, NODE_ENV: undefined },
    stdio: ["ignore", "pipe", "inherit"],
    shell: true,
    detached: true, // one signal to the group then ends npm and all that it started
  });
  const closed = once(app, "close");
  onTestFinished(async () => {
    if (app.pid && app.exitCode === null) process.kill(-app.pid);
    await closed;
    rmSync(folder, { recursive: true, maxRetries: 3 });
  });
  for await (const line of createInterface(app.stdout)) {
    const [, url] = /^Korvane is at (\S+)/.exec(line) ?? [];
    if (url) return url;
  }
  throw new Error(`"${command}" ended without printing an address`);
}
