import { browserTest, startApp } from "./app.ts";

browserTest("a new user gets from the intro to the home page by remote control alone", async () => {
  const { device, open } = await startApp();
  device.switches.turn({ timeZone: "Asia/Tehran" });
  const page = await open("/", { viewport: { width: 1280, height: 720 }, hasTouch: false });
  const press = async (...keys: string[]) => {
    for (const key of keys) await page.keyboard.press(key);
  };
  await page.getByRole("heading", { name: "هر آنچه برای اینترنت آزاد لازم دارید" }).waitFor();
  await press("ArrowDown", "Enter"); // the start button

  await page.getByRole("heading", { name: "Larkfell" }).waitFor();
  await press("ArrowDown");
  await page.keyboard.type("mina@larkfell.example");
  await press("ArrowDown");
  await page.keyboard.type("wrong");
  await press("Enter");
  await page.getByRole("alert").filter({ hasText: "incorrect" }).waitFor();
  await press("Control+A");
  await page.keyboard.type("larkfell");
  await press("Enter");

  await page.waitForURL("**/home");
  await page.getByRole("navigation").getByText("پروفایل‌ها").waitFor(); // there is none without a profile
});
