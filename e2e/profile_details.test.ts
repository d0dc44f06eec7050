/*
 * Follows two edits of a stored profile from the browser to the file on disk: one through the form
 * for a single proxy, one as plain text. Both tests wait for the "Profile saved" message before
 * they read the file, since the reading itself isn't repeated.
 */
import { readdirSync, readFileSync, writeFileSync } from "node:fs";
import { basename, join } from "node:path";
import { expect } from "vitest";
import { browserTest, signedIn, startApp } from "./app.ts";

const television = { viewport: { width: 1000, height: 720 }, hasTouch: false };

/** Where the only profile's configuration lies. */
function configFile({ directory }: { directory: string }): string {
  // The names found are relative to the directory, so it is joined on again. If none matches, the
  // result is the directory itself, and reading it as a file throws.
  const files = readdirSync(directory, { recursive: true }).map(String);
  return join(directory, files.find((name) => /configs\/.*\.json$/.test(name)) ?? "");
}

browserTest("a profile's proxy is edited by hand, from the profile's menu to the stored configuration", async () => {
  const { device, addProfile, open } = await startApp(signedIn);
  // The group names A twice, in its list and as its default, so a new name for the proxy has to
  // reach both places.
  const group = { type: "selector", tag: "all", outbounds: ["A"], default: "A" };
  await addProfile(
    JSON.stringify({ outbounds: [group, { type: "vless", tag: "A", server: "a.example", server_port: 443 }] }),
  );
  const page = await open("/", television);
  await page.getByRole("button", { name: "Profiles", exact: true }).click();
  const menu = page.getByRole("listitem").getByRole("button", { name: "Show more" });
  await menu.click();
  await page.getByRole("menuitem", { name: "Edit", exact: true }).click();
  const save = page.getByRole("button", { name: "Save", exact: true });
  // Nothing has been changed yet, so there is nothing to save.
  expect(await save.isEnabled()).toBe(false);

  await page.getByRole("button", { name: "A", exact: true }).click();
  await page.getByRole("dialog").getByRole("textbox", { name: "Name", exact: true }).fill("B");
  await page.getByRole("textbox", { name: "server", exact: true }).fill("b.example");
  await page.getByRole("button", { name: "Done", exact: true }).click();
  await save.click();
  await page.getByText("Profile saved").waitFor();
  await menu.waitFor(); // back in the list

  // Renaming A to B has changed both mentions in the group, and the port that nobody touched is
  // still a number. The order and count of outbounds must match exactly; further properties in
  // them are ignored.
  expect(JSON.parse(readFileSync(configFile(device), "utf8")).outbounds).toMatchObject([
    { tag: "all", outbounds: ["B"], default: "B" },
    { tag: "B", server: "b.example", server_port: 443 },
  ]);
});

browserTest("a configuration that isn't JSON is edited as text, which outlasts a look at another page", async () => {
  const { device, addProfile, open } = await startApp(signedIn);
  await addProfile();
  // This has to follow addProfile, which creates the file. Its name without the extension is also
  // the profile's id in the page's address below.
  const file = configFile(device);
  writeFileSync(file, "none");
  const page = await open(`/profiles/profile-details/${basename(file, ".json")}`, television);
  const link = "vless://id@b.example:443#B";
  // Everything is selected first, so that the typing replaces "none" instead of adding to it.
  await page.getByRole("textbox", { name: "Configuration" }).press("Control+A");
  await page.keyboard.type(link);
  // The page is left with the text unsaved; the way back through Profiles must show it again.
  await page.getByRole("button", { name: "Settings", exact: true }).click();
  await page.getByRole("button", { name: "Profiles", exact: true }).click();
  await page.getByText(link).waitFor();
  await page.getByRole("button", { name: "Save", exact: true }).click();
  await page.getByText("Profile saved").waitFor();
  expect(readFileSync(file, "utf8")).toContain("b.example");
});
