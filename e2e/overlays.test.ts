/*
 * Covers two layers that lie over a page: the suggestions of a dialog's field, and a toast while
 * dialogs come and go. Each test starts its own app and finds elements by accessible role, so what
 * is hidden from screen readers counts as missing.
 */
import { browserTest, signedIn, startApp } from "./app.ts";

browserTest("OK can be tapped while the suggestions are open", async () => {
  const { open } = await startApp(signedIn);
  const page = await open("/settings/dns-options");
  await page.getByRole("button", { name: "Remote DNS" }).first().tap();
  await page.getByRole("combobox").fill("udp://9.9.9.9");
  // Without this wait the click could come before the suggestions are open, and the case would go
  // untested.
  await page.getByRole("listbox").waitFor();
  await page.getByRole("button", { name: "OK", exact: true }).click({ delay: 100 }); // it must not move meanwhile
  await page.getByRole("main").getByText("udp://9.9.9.9").waitFor();
});

browserTest("a toast lies where screen readers reach it: in what is open on top, and then in the page", async () => {
  const { addProfile, open } = await startApp(signedIn);
  await addProfile('{"outbounds":[{"type":"vless","tag":"A"}]}');
  const page = await open("/", { viewport: { width: 1000, height: 720 }, hasTouch: false });
  const click = (name: string) => page.getByRole("button", { name, exact: true }).click();
  await click("Profiles");
  await page.getByRole("main").getByRole("button", { name: "Show more" }).click();
  await page.getByRole("menuitem", { name: "Edit", exact: true }).click();
  await page.getByRole("listitem").getByRole("button", { name: "Remove" }).click();
  await page.getByRole("alert").waitFor();

  await click("Add proxy");
  // While the dialog is open the toast must be inside it, not just on the page behind.
  await page.getByRole("dialog").getByRole("alert").waitFor();
  await page.goBack();
  // Undo has to work from the page again, so the dialog must be gone first.
  await page.getByRole("dialog").waitFor({ state: "detached" });
  await click("Undo");
  await page.getByRole("button", { name: "A", exact: true }).waitFor();
});
