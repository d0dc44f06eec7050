import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { onTestFinished } from "vitest";
import { browserTest, signedIn, startApp } from "./app.ts";

browserTest("a copied subscription link becomes the profile on the home page", async () => {
  const provider = createServer((_, response) =>
    response
      .setHeader("profile-title", "Aurora")
      .setHeader("subscription-userinfo", `upload=0; download=${2 ** 30}; total=${3 * 2 ** 30}; expire=0`)
      .end("vless://id@a.example:443#A"),
  ).listen(0, "127.0.0.1");
  onTestFinished(() => void provider.close());
  const { device, open } = await startApp(signedIn);
  const page = await open();
  device.switches.turn({ clipboard: `http://127.0.0.1:${(provider.address() as AddressInfo).port}/plan` });

  await page.getByRole("button", { name: "Add profile", exact: true }).click();
  await page.getByRole("button", { name: "Clipboard", exact: true }).click();
  await page.getByRole("dialog").waitFor({ state: "hidden" });
  const card = page.getByRole("main").getByRole("button", { name: "“Aurora”" });
  await card.and(page.getByRole("button", { name: "1 GiB of 3 GiB traffic consumed" })).waitFor();
});
