/*
 * Edits a profile's JSON in the tree and text editors. Each test starts from the same single
 * outbound and looks at another risk: reaching everything by keyboard, losing what is typed when a
 * cell is left, and losing a text that isn't valid JSON. Labels of the form "name: value" show
 * what the editor holds.
 */
import { expect } from "vitest";
import { browserTest, signedIn, startApp } from "./app.ts";

async function openEditor() {
  const { addProfile, open } = await startApp(signedIn);
  // The doubled backslash leaves \\n in the JSON text, so the value of "key" is two lines, 1 and
  // 2.
  await addProfile('{"outbounds":[{"type":"vless","tag":"A","key":"1\\n2"}]}');
  const page = await open("/", { viewport: { width: 1000, height: 720 }, hasTouch: false });
  await page.getByRole("button", { name: "Profiles", exact: true }).click();
  await page.getByRole("main").getByRole("button", { name: "Show more" }).click();
  await page.getByRole("menuitem", { name: "Edit", exact: true }).click();
  await page.getByRole("button", { name: "Edit as JSON" }).click();
  return page;
}

browserTest("a proxy gets a member, its name and its value by keyboard alone, and is saved with it", async () => {
  const page = await openEditor();
  await page.getByRole("button", { name: "0", exact: true }).click();
  await page.getByRole("button", { name: "Add new object: 0" }).press("Enter");
  await page.getByRole("menuitem", { name: "String" }).press("Enter");
  // The label tells both place and mode: "Key" is the open name field, "Key: username" the closed
  // one, and "username" the open value.
  const focused = () => page.evaluate(() => document.activeElement?.getAttribute("aria-label"));
  await expect.poll(focused).toBe("Key");
  await page.keyboard.type("username");
  await page.keyboard.press("Enter");
  await expect.poll(focused).toBe("Key: username");
  for (const key of ["ArrowRight", "Enter"]) await page.keyboard.press(key);
  await expect.poll(focused).toBe("username");
  await page.keyboard.type("12");
  await page.keyboard.press("Enter");
  // Digits typed into a String member are shown as 12; Enter closes the cell and keeps the focus
  // on it.
  await expect.poll(focused).toBe("username: 12");

  await page.keyboard.press("ArrowUp");
  await expect.poll(focused).toBe("key: 1\n2");
  await page.keyboard.press("Enter");
  await expect.poll(focused).toBe("key");
  // Typing goes on behind the existing text, so 3 turns the second line into 23, and Enter
  // confirms instead of adding a line.
  await page.keyboard.type("3");
  await page.keyboard.press("Enter");
  await expect.poll(focused).toBe("key: 1\n23");

  await page.getByRole("button", { name: "Done", exact: true }).click();
  await page.getByRole("button", { name: "Save", exact: true }).click();
  await page.getByText("Profile saved").waitFor();
});

browserTest("what is typed into a cell counts whichever way the user leaves it", async () => {
  const page = await openEditor();
  const button = (name: string) => page.getByRole("button", { name, exact: true });
  await button("0").click();
  await button("tag: A").click();
  await page.keyboard.type("B");
  // Going back with the cell still open must count the B as a change. Cancel then stays in the
  // editor, where the cell reads AB.
  await page.goBack();
  await page.getByText("Discard changes?").waitFor();
  await button("Cancel").click();
  await button("tag: AB").click();
  await page.keyboard.type("C");
  // Escape leaves the cell too, but keeps the C and returns the focus to the cell's button.
  await page.keyboard.press("Escape");
  await button("tag: ABC").and(page.locator(":focus")).waitFor();

  await button("Add new object: 0").click();
  await page.getByRole("menuitem", { name: "String" }).click();
  await page.keyboard.type("username");
  // The name is still being typed, so the value's button bears the provisional name. Clicking it
  // has to store "username" before the value opens.
  await button("new_key_added:").click(); // its empty value
  await page.keyboard.type("me");
  await page.getByRole("textbox", { name: "Search" }).click();
  await page.keyboard.type("user");
  await button("username: me").waitFor();
  await page.getByText("1 results").waitFor();
});

browserTest("the back key asks before a text is lost that doesn't parse yet", async () => {
  const page = await openEditor();
  await page.getByRole("button", { name: "Change editor" }).click();
  await page.getByRole("menu").getByText("Text").click();
  // One more brace makes the text invalid, so there is no parsed value to compare; the question
  // must come all the same.
  await page.getByRole("textbox", { name: "Text" }).pressSequentially("{");
  await page.goBack();
  await page.getByText("Discard changes?").waitFor();
});
