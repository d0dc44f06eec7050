import { mkdtempSync, readdirSync, readFileSync, rmSync, statSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, expect, it } from "vitest";
import { createPreferenceStore } from "./preference_store.ts";

const root = mkdtempSync(join(tmpdir(), "korvane-preferences-"));
afterAll(() => rmSync(root, { recursive: true }));

it("keeps values of every type from one run to the next, secrets encrypted", async () => {
  const store = createPreferenceStore(root);
  store.write("plain", "intro_completed", true);
  store.write("plain", "log-buffer-size", 1000);
  store.write("plain", "quick_settings_items", ["mode", "lan"]);
  store.write("plain", "locale", "fa");
  store.write("plain", "locale", null);
  store.write("protected", "larkfell_portal_token", "hunter2");

  const next = createPreferenceStore(root);
  expect(await next.load("plain")).toEqual({
    intro_completed: true,
    "log-buffer-size": 1000,
    quick_settings_items: ["mode", "lan"],
  });
  expect(await next.load("protected")).toEqual({ larkfell_portal_token: "hunter2" });

  for (const name of readdirSync(root)) expect(readFileSync(join(root, name), "latin1")).not.toContain("hunter2");
  expect(statSync(join(root, "device.key")).mode & 0o077).toBe(0);

  rmSync(join(root, "device.key")); // as on a phone that got the files from a backup
  expect(await next.load("protected")).toEqual({});
  await next.write("protected", "larkfell_portal_token", "hunter3");
  expect(await next.load("protected")).toEqual({ larkfell_portal_token: "hunter3" });
});
