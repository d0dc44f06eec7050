/*
 * Builds the production page into a temporary folder before the tests run and hands them the
 * folder's path. Without a Chromium it builds nothing: a CI run fails, a local one goes on with a
 * warning.
 */
import { execFileSync } from "node:child_process";
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { TestProject } from "vitest/node";
import { chromiumPath } from "./chromium.ts";

declare module "vitest" {
  interface ProvidedContext {
    /**
     * The path of the folder with the build, which is not provided when there is no Chromium.
     */
    builtPage: string;
  }
}

/** Builds the page once for all browser tests, as a user gets it. */
export default function setup(project: TestProject) {
  if (!chromiumPath) {
    const reason = "there is no Chromium on the PATH, and CHROMIUM names none";
    if (process.env.CI) throw new Error(`The browser tests can't run: ${reason}.`);
    console.warn(`The browser tests are skipped: ${reason}.`);
    return;
  }
  const folder = mkdtempSync(join(tmpdir(), "korvane-page-"));
  execFileSync("node_modules/.bin/vite", ["build", "--logLevel", "warn", "--emptyOutDir", "--outDir", folder], {
    env: { ...process.env, NODE_ENV: "production" },
    stdio: "inherit",
  });
  project.provide("builtPage", folder);
  // Vitest calls the returned function after the run, when no test needs the folder any more.
  return () => rmSync(folder, { recursive: true });
}
