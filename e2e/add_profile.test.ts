/*
 * Follows a subscription link from the device's clipboard to the card on the home page, in a
 * browser stripped of newer built-ins. A local server plays the provider and sends the profile's
 * title and traffic in headers. The page starts out blank, so that the route which rewrites the
 * scripts is in place before the app loads.
 */
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { onTestFinished } from "vitest";
import { browserTest, openPage, signedIn, startApp } from "./app.ts";

/** The oldest WebViews, Chromium 117 to 121, lack these. */
function forgetNewBuiltIns() {
  // Two steps up from an array's iterator lies the prototype that iterators share.
  // `getOwnPropertyNames` leaves out symbols, so `Symbol.iterator` survives and loops over
  // iterators still work.
  const iterator = Object.getPrototypeOf(Object.getPrototypeOf([].values()));
  const newBuiltIns: [owner: object, ...names: PropertyKey[]][] = [
    [URL, "canParse", "parse"],
    [Promise, "withResolvers", "try"],
    [Array, "fromAsync"],
    [RegExp, "escape"],
    [Error, "isError"],
    [iterator, ...Object.getOwnPropertyNames(iterator)],
    [Set.prototype, "union", "intersection", "difference", "symmetricDifference"],
    [Set.prototype, "isSubsetOf", "isSupersetOf", "isDisjointFrom"],
    [Map.prototype, "getOrInsert", "getOrInsertComputed"],
    [Uint8Array, "fromBase64", "fromHex"],
    [Uint8Array.prototype, "toBase64", "toHex", "setFromBase64", "setFromHex"],
    [ReadableStream.prototype, "values", Symbol.asyncIterator],
  ];
  // Deleting a name that the browser lacks does nothing, so the list may run ahead of the
  // installed Chromium.
  for (const [owner, ...names] of newBuiltIns) for (const name of names) Reflect.deleteProperty(owner, name);
}

browserTest("a copied subscription link becomes the profile on the home page, in an old WebView too", async () => {
  // No upload and 2^30 bytes of download make the 1 GiB consumed that the card has to show, out of
  // 3 × 2^30 bytes.
  const provider = createServer((_, response) =>
    response
      .setHeader("profile-title", "Aurora")
      .setHeader("subscription-userinfo", `upload=0; download=${2 ** 30}; total=${3 * 2 ** 30}; expire=0`)
      .end("vless://id@a.example:443#A"),
  ).listen(0, "127.0.0.1");
  onTestFinished(() => void provider.close());
  const { device, url } = await startApp(signedIn);
  const page = await openPage("about:blank");
  // In front of each script it reaches the workers, too.
  await page.route("**/*.js", async (route) => {
    const response = await route.fetch();
    // The function travels as its source text, so it can't use anything declared outside its own
    // body.
    await route.fulfill({ response, body: `(${forgetNewBuiltIns})();${await response.text()}` });
  });
  await page.goto(url);
  device.switches.turn({ clipboard: `http://127.0.0.1:${(provider.address() as AddressInfo).port}/plan` });

  await page.getByRole("button", { name: "Add profile", exact: true }).click();
  await page.getByRole("button", { name: "Clipboard", exact: true }).click();
  await page.getByRole("dialog").waitFor({ state: "hidden" });
  const card = page.getByRole("main").getByRole("button", { name: "“Aurora”" });
  // `and` asks for one button that matches both names, so the title and the traffic have to be on
  // the same card.
  await card.and(page.getByRole("button", { name: "1 GiB of 3 GiB traffic consumed" })).waitFor();
});
