import { beforeEach, expect, test, vi } from "vitest";
import { addProfileNotifierProvider } from "../../../features/profile/notifier/add_profile_notifier.ts";
import { english } from "../../localization/translations.ts";
import { translationsProvider } from "../../localization/translations_provider.ts";
import { ProviderContainer } from "../../state/container.ts";
import { dialogNotifierProvider } from "../dialog/dialog_notifier.ts";
import { bottomSheetsNotifierProvider } from "./bottom_sheets_notifier.ts";

const showConfirmation = vi.fn();
const addClipboard = vi.fn();
const addFiles = vi.fn();
const app = new ProviderContainer({
  overrides: [
    translationsProvider.overrideWith(() => ({ build: () => english })),
    dialogNotifierProvider.overrideWith(() => ({ build: () => ({ showConfirmation }) })),
    addProfileNotifierProvider.overrideWith(() => ({ build: () => false, addClipboard, addFiles })),
  ],
});
const sheets = app.read(bottomSheetsNotifierProvider);
beforeEach(() => {
  vi.clearAllMocks();
});

test.each([
  ["korvane://import/https://sub.example:8443/a", "sub.example"],
  ["clash://install-config?url=https%3A%2F%2Fsub.example%2Fa", "sub.example"],
  ["https://user:secret@sub.example/a", "sub.example"],
  ["vmess:nobody", "vmess:nobody"],
  ["no address", "no address"],
])("a link from outside is added only when the user trusts whom it names: %s", async (url, host) => {
  showConfirmation.mockResolvedValueOnce(false).mockResolvedValueOnce(true);
  await sheets.showAddProfile({ url, triggeredByDeepLink: true });
  expect(addClipboard).not.toHaveBeenCalled();
  expect(showConfirmation.mock.lastCall?.[0].message).toContain(`“${host}”`);
  await sheets.showAddProfile({ url, triggeredByDeepLink: true });
  expect(addClipboard.mock.calls).toEqual([[url]]);
});

test("files from outside are named before they are added", async () => {
  const files = ["a.json", "b.zip"].map((name) => ({ name, content: new Uint8Array(1) }));
  showConfirmation.mockResolvedValueOnce(false).mockResolvedValueOnce(true);
  await sheets.showAddProfileFiles([]);
  expect(showConfirmation).not.toHaveBeenCalled();
  await sheets.showAddProfileFiles(files);
  expect(showConfirmation.mock.lastCall?.[0].message).toContain("\na.json\nb.zip\n");
  expect(addFiles).not.toHaveBeenCalled();
  await sheets.showAddProfileFiles(files);
  expect(addFiles.mock.calls).toEqual([[files]]);
});
