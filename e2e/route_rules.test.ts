import { expect } from "vitest";
import { browserTest, signedIn, startApp } from "./app.ts";

browserTest("a rule is added, changed and copied, and what was changed is kept when its page is left", async () => {
  const { open } = await startApp(signedIn);
  const page = await open("/settings/routing-options");
  const tap = (name: string | RegExp) => page.getByRole("button", { name, exact: true }).last().click();
  const titles = () => page.getByRole("listitem").getByRole("heading").allTextContents();
  const write = async (label: string, text: string) => {
    await page.getByRole("textbox", { name: label, exact: true }).fill(text);
    await page.getByRole("button", { name: "OK" }).click();
  };

  await tap("Add rule");
  await tap(/^Name/);
  await write("Name", "Work");
  await tap("Save");
  await expect.poll(titles).toEqual(["Work", "Bypass LAN", "Android services", "Ads and malware"]);

  await tap("Work");
  await page.getByText("Domain", { exact: true }).click();
  await tap("Add new value");
  await write("Add new value", "work.example");
  await page.getByText("work.example").waitFor();
  await page.goBack();
  await page.getByText("Domain (1)").waitFor();
  await page.goBack();
  await page.getByText("Changes saved automatically").waitFor();
  await page.getByText("Domain: 1").waitFor();

  await tap("Bypass LAN");
  await tap(/^Outbound if match/);
  await page.getByText("A built-in rule cannot be changed.").waitFor();
  await tap("Duplicate rule");
  await page.getByText("Copied as a new rule").waitFor();
  await page.goBack();
  await expect.poll(titles).toEqual(["Work", "Bypass LAN", "Bypass LAN", "Android services", "Ads and malware"]);
});
