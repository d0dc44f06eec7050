/*
 * Walks a first start with keys alone: intro, a failed login, a successful one, then the home
 * page. Each step relies on the focus that the step before left behind.
 */
import { browserTest, startApp } from "./app.ts";

browserTest("a new user gets from the intro to the home page by remote control alone", async () => {
  const { device, open } = await startApp();
  // Set before the page opens, whose first heading is then expected in Persian.
  device.switches.turn({ timeZone: "Asia/Tehran" });
  const page = await open("/", { viewport: { width: 1280, height: 720 }, hasTouch: false });
  /** Presses a key that leads to what the selector tells. */
  const press = async (key: string, focused: string) => {
    await page.keyboard.press(key);
    await page.locator(`${focused}:focus`).waitFor();
  };
  await page.getByRole("heading", { name: "هر آنچه برای اینترنت آزاد لازم دارید" }).waitFor();
  await press("ArrowDown", "button");
  await press("ArrowLeft", "section *");
  await press("ArrowRight", "button");
  await page.keyboard.press("Enter");

  await page.getByRole("heading", { name: "Larkfell" }).waitFor();
  await press("ArrowDown", "[type=email]");
  await page.keyboard.type("mina@larkfell.example");
  await press("ArrowDown", "[type=password]");
  await page.keyboard.type("wrong");
  await page.keyboard.press("Enter");
  await page.getByRole("alert").filter({ hasText: "incorrect" }).waitFor();
  // The rejected password is still in the field. Selecting it makes the next typing replace it;
  // otherwise the login would send "wronglarkfell".
  await press("Control+A", "[type=password]");
  await page.keyboard.type("larkfell");
  await page.keyboard.press("Enter");

  await page.waitForURL("**/home");
  await page.getByRole("navigation").getByText("پروفایل‌ها").waitFor(); // there is none without a profile
});
