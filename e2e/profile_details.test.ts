import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { expect } from "vitest";
import { browserTest, signedIn, startApp } from "./app.ts";

browserTest("a profile's proxy is edited by hand, from the profile's menu to the stored configuration", async () => {
  const { device, addProfile, open } = await startApp(signedIn);
  const group = { type: "selector", tag: "all", outbounds: ["A"], default: "A" };
  await addProfile(
    JSON.stringify({ outbounds: [group, { type: "vless", tag: "A", server: "a.example", server_port: 443 }] }),
  );
  const page = await open("/", { viewport: { width: 1000, height: 720 }, hasTouch: false });
  await page.getByRole("button", { name: "Profiles", exact: true }).click();
  const menu = page.getByRole("listitem").getByRole("button", { name: "Show more" });
  await menu.click();
  await page.getByRole("menuitem", { name: "Edit", exact: true }).click();
  const save = page.getByRole("button", { name: "Save", exact: true });
  expect(await save.isEnabled()).toBe(false);

  await page.getByRole("button", { name: "A", exact: true }).click();
  await page.getByRole("dialog").getByRole("textbox", { name: "Name", exact: true }).fill("B");
  await page.getByRole("textbox", { name: "server", exact: true }).fill("b.example");
  await page.getByRole("button", { name: "Done", exact: true }).click();
  await save.click();
  await page.getByText("Profile saved").waitFor();
  await menu.waitFor(); // back in the list

  const files = readdirSync(device.directory, { recursive: true }).map(String);
  const [file = ""] = files.filter((name) => /configs\/.*\.json$/.test(name));
  expect(JSON.parse(readFileSync(join(device.directory, file), "utf8")).outbounds).toMatchObject([
    { tag: "all", outbounds: ["B"], default: "B" },
    { tag: "B", server: "b.example", server_port: 443 },
  ]);
});
