/*
 * Works on routing rules as a user would: adding, editing, copying, importing by link and saving
 * to a file. The tests share userOf, which wraps a page in short actions, and builtIn, the rules
 * that are there from the start. Most results are read from the order of titles in the list, which
 * is polled, since storing takes time.
 */
import type { Page } from "playwright-core";
import { expect, vi } from "vitest";
import { browserTest, signedIn, startApp } from "./app.ts";

function userOf(page: Page) {
  // Where several buttons have the same name, the last in the document is meant. The exact option
  // has no effect on a regular expression, so a pattern can match the beginning of a name alone.
  const button = (name: string | RegExp) => page.getByRole("button", { name, exact: true }).last();
  return {
    button,
    tap: (name: string | RegExp) => button(name).click(),
    titles: () => page.getByRole("listitem").getByRole("heading").allTextContents(),
    async write(label: string, text: string) {
      await page.getByRole("textbox", { name: label, exact: true }).fill(text);
      await page.getByRole("button", { name: "OK" }).click();
    },
  };
}

const builtIn = ["Bypass LAN", "Android services", "Ads and malware"];

browserTest("a rule is added, changed and copied, and what was changed is kept when its page is left", async () => {
  const { open } = await startApp(signedIn);
  const page = await open("/settings/routing-options");
  const { tap, titles, write } = userOf(page);

  await tap("Add rule");
  await tap(/^Name/);
  await write("Name", "Work");
  await tap("Save");
  // A rule that the user adds goes before the built-in ones.
  await expect.poll(titles).toEqual(["Work", ...builtIn]);

  await tap("Work");
  await page.getByText("Domain", { exact: true }).click();
  await tap("Add new value");
  await write("Add new value", "work.example");
  await page.getByText("work.example").waitFor();
  await page.goBack();
  await page.getByText("Domain (1)").waitFor();
  // Save isn't pressed this time: leaving the rule's page is what stores the new domain.
  await page.goBack();
  await page.getByText("Changes saved automatically").waitFor();
  await page.getByText("Domain: 1").waitFor();

  await tap("Bypass LAN");
  await tap(/^Outbound if match/);
  // Pressing a setting of a built-in rule gives just this message; a copy is the way to change it.
  await page.getByText("A built-in rule cannot be changed.").waitFor();
  await tap("Duplicate rule");
  await page.getByText("Copied as a new rule").waitFor();
  await page.goBack();
  // The copy keeps its name and stands next to its original.
  await expect.poll(titles).toEqual(["Work", "Bypass LAN", ...builtIn]);
});

browserTest(
  "a link brings rules when the user agrees, and their expressions take only what the core can read",
  async () => {
    const { device, open } = await startApp(signedIn);
    const page = await open("/home");
    const { tap, titles, write } = userOf(page);
    // The rules are encoded twice: as JSON text, and that text once more as a JSON string, before
    // base64 is applied. Base64 can contain +, / and =, so the link needs encodeURIComponent as
    // well.
    const rules = btoa(JSON.stringify('{"1":[{"2":true,"3":"Work","4":0}]}'));
    const openLink = () =>
      device.user.opensLink(`korvane:///settings/routing-options?routeRule=${encodeURIComponent(rules)}`);
    const question = page.getByText("Import route rule?");
    const hint = page.getByText("A valid regular expression");

    await page.getByRole("navigation").waitFor();
    openLink();
    await tap("Cancel");
    await question.waitFor({ state: "detached" });
    // Even after a refusal the link has led from the home page to the rules, but has added none.
    await expect.poll(titles).toEqual(builtIn);
    openLink();
    await tap("OK");
    // An imported rule goes to the end, unlike one added by hand.
    await expect.poll(titles).toEqual([...builtIn, "Work"]);

    await tap("Work");
    await page.getByText("Domain regex", { exact: true }).click();
    await tap("Add new value");
    // The open bracket makes the expression invalid, so OK shows the hint and leaves the dialog
    // open; the next write uses the same field.
    await write("Add new value", "(work");
    await hint.waitFor();
    await write("Add new value", "^work");
    await page.getByText("^work").waitFor();
    // The back key would close a dialog that is still open instead of leaving the page.
    await page.getByRole("dialog").waitFor({ state: "detached" });
    await page.goBack();
    await tap("Name is");
    await page.getByRole("textbox").fill("Berlin (1)");
    await tap("Regex");
    await page.getByRole("textbox").fill("Berlin|Paris");
    // The invalid text stays in the field but isn't taken over: the file below has Berlin|Paris,
    // the last valid value.
    await page.getByRole("textbox").fill("Berlin|(");
    await hint.waitFor();
    await tap("Save");

    await page.getByText("Domain regex: 1").waitFor();
    await tap("Show more");
    await page.getByRole("menuitem", { name: "Save rules to file" }).click();
    // Until a file is saved its content is undefined, which decodes to an empty text, so the poll
    // simply tries again.
    await expect
      .poll(() => new TextDecoder().decode(device.recorded.savedFiles[0]?.content))
      .toContain('"3":"Work","4":0,"18":["^work"],"19":"Berlin|Paris"}');
  },
);

browserTest("a rule's apps are cleared from the menu, once there are some", async () => {
  const { open } = await startApp(signedIn);
  const page = await open("/settings/routing-options/rule/new/package-names");
  const { tap } = userOf(page);
  const app = (checked: boolean) => page.getByRole("checkbox", { name: "Calendar", checked });
  const clear = (disabled: boolean) => page.getByRole("menuitem", { name: "Clear all selections", disabled });

  await app(false).click();
  await app(true).waitFor();
  await tap("Show more");
  await clear(false).click();
  await app(false).waitFor();
  await tap("Show more");
  // With no app ticked there is nothing to clear, so the entry is disabled again.
  await clear(true).waitFor();
});

browserTest("a rule is stored once, whether the disk is full or slow", async () => {
  const { device, open } = await startApp(signedIn);
  const page = await open("/settings/routing-options");
  const { button, tap, titles } = userOf(page);
  const { files } = device.connect();
  // The original is taken out before the spy replaces it, as the spy still has to do the real
  // writing.
  const { write } = files;
  // Decides how a write of the rules ends: at first it fails, later it waits for finishWriting.
  // Other files are written without it.
  let room: () => Promise<void> = () => Promise.reject(new Error("the disk is full"));
  vi.spyOn(files, "write").mockImplementation(async (path, ...rest) => {
    if (path.endsWith("route_rule.proto")) await room();
    await write(path, ...rest);
  });

  await tap("Add rule");
  await tap("Save");
  await page.getByText("Could not save the file").waitFor();

  let finishWriting = () => {};
  const writing = new Promise<void>((resolve) => {
    finishWriting = resolve;
  });
  room = () => writing;
  // The first click's write is still waiting when the second comes, which must not store the rule
  // again. The failed attempt before has left the page open for this.
  await button("Save").dblclick();
  await page.goBack();
  await tap("Android services");
  await button("Duplicate rule").waitFor();
  finishWriting();
  await button("Duplicate rule").dblclick(); // the saved rule has not led back to the list
  await page.getByText("Copied as a new rule").waitFor();
  await page.goBack();
  // One new rule under a generated name, and one copy next to its original, in spite of the double
  // clicks.
  await expect.poll(titles).toEqual([expect.stringMatching(/^Rule/), ...builtIn.toSpliced(1, 0, "Android services")]);
});
