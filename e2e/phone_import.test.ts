/*
 * The test process itself plays the TV, and a browser page plays the phone. The TV side runs on
 * the device's connection and listens to phoneImportProvider, whose address the page opens; what
 * the page sends must turn up in that provider's value.
 */
import { expect, onTestFinished } from "vitest";
import { lanAddressProvider } from "../src/features/common/data/lan_address.ts";
import { phoneImportProvider } from "../src/features/profile/phone_import/phone_import.ts";
import { startForTest } from "../testing/start_for_test.ts";
import { stub } from "../testing/stub.ts";
import { browserTest, startApp } from "./app.ts";

browserTest("a phone's browser sends a link to the TV", async () => {
  const { device, open } = await startApp();
  const tv = await startForTest(device.connect(), [
    stub(lanAddressProvider, () => "127.0.0.1"), // not every machine has a local network
  ]);
  onTestFinished(tv.listen(phoneImportProvider, () => {}));
  const { url } = await tv.read(phoneImportProvider.future);

  const phone = await open("/device");
  await phone.goto(url);
  await phone.getByRole("textbox", { name: "Subscription link" }).fill("vless://id@a.example:443#A b");
  await phone.getByRole("button", { name: "Send to TV" }).click();
  await phone.getByRole("status").waitFor();
  // The value is read once, without polling, because the status on the phone has been awaited. The
  // space in "A b" must arrive as typed.
  expect(tv.read(phoneImportProvider).value?.entries).toMatchObject([{ link: "vless://id@a.example:443#A b" }]);
});
