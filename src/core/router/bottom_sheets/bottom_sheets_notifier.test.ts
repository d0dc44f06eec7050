import type { ReactElement } from "react";
import { beforeEach, expect, test, vi } from "vitest";
import { stub } from "../../../../testing/stub.ts";
import { english } from "../../localization/translations.ts";
import { translationsProvider } from "../../localization/translations_provider.ts";
import { ProviderContainer } from "../../state/container.ts";
import { dialogNotifierProvider } from "../dialog/dialog_notifier.ts";
import { overlaysProvider } from "../overlays.ts";
import { bottomSheetsNotifierProvider } from "./bottom_sheets_notifier.ts";

const showConfirmation = vi.fn();
const app = new ProviderContainer({
  overrides: [stub(translationsProvider, () => english), stub(dialogNotifierProvider, () => ({ showConfirmation }))],
});
const sheets = app.read(bottomSheetsNotifierProvider);

/** What the opened sheets were given; each closes at once. */
let opened: object[];
app.read(overlaysProvider).all.subscribe((overlays) => {
  for (const { id, content, close } of overlays) {
    opened.push((content as ReactElement<object>).props);
    app.read(overlaysProvider).remove(id);
    close();
  }
});
beforeEach(() => {
  opened = [];
  vi.clearAllMocks();
});

test.each([
  ["korvane://import/https://sub.example:8443/a", "sub.example"],
  ["clash://install-config?url=https%3A%2F%2Fsub.example%2Fa", "sub.example"],
  ["https://user:secret@sub.example/a", "sub.example"],
  ["korvane://import/vless://secret@a.example:443?path=/@x#A", "a.example"],
  ["clash://import/trojan%3A%2F%2Fsec%5Cret%40a.example%3A443", "a.example"],
  ["korvane://import/ss://YWVz/c2VjcmV0@a.example:8388", "a.example"],
  [`korvane://import/ss://${btoa("aes:secret@a.example:8388")}#A`, "a.example"],
  [`v2rayng://import/vmess://${btoa('{"id":"secret","add":"a.example"}')}`, "a.example"],
  ["korvane://import/kenc://c2VjcmV0", "korvane://import"],
  ["vmess:nobody", "vmess:nobody"],
  ["no address", "no address"],
])("a link from outside is added only when the user trusts whom it names: %s", async (url, host) => {
  showConfirmation.mockResolvedValueOnce(false).mockResolvedValueOnce(true);
  await sheets.showAddProfile({ url, triggeredByDeepLink: true });
  expect(opened).toEqual([]);
  expect(showConfirmation.mock.lastCall?.[0].message).toContain(`“${host}”`);
  await sheets.showAddProfile({ url, triggeredByDeepLink: true });
  expect(opened).toMatchObject([{ url }]);
});

test("files from outside are named before they are added", async () => {
  const files = ["a.json", "b.zip"].map((name) => ({ name, content: new Uint8Array(1) }));
  showConfirmation.mockResolvedValueOnce(false).mockResolvedValueOnce(true);
  await sheets.showAddProfileFiles([]);
  expect(showConfirmation).not.toHaveBeenCalled();
  await sheets.showAddProfileFiles(files);
  expect(showConfirmation.mock.lastCall?.[0].message).toContain("\na.json\nb.zip\n");
  expect(opened).toEqual([]);
  await sheets.showAddProfileFiles(files);
  expect(opened).toMatchObject([{ files }]);
});
