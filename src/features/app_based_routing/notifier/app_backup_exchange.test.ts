/*
 * Runs the export and import of app selections against a development device, with its clipboard,
 * file picker, saved files and database. The tests share one app and one device, so selections and
 * toasts carry over from one test to the next. Each test therefore sets up or empties what it
 * compares.
 */
import { afterAll, expect, it, vi } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { startForTest } from "../../../../testing/start_for_test.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import { PlatformError } from "../../../core/platform/platform_error.ts";
import { appProxyDataSourceProvider } from "../data/app_proxy_dao.ts";
import { appBackupExchangeProvider } from "./app_backup_exchange.ts";

const device = createDevice();
const platform = device.connect();
const toasts: string[] = [];
const app = await startForTest(platform);
app.read(inAppNotificationControllerProvider).toasts.subscribe(({ message }) => toasts.push(message));
afterAll(() => device.close());

/**
 * The exact text of an export, with its indentation and with the empty lists that the imported
 * text may leave out.
 */
const backup = `{
  "include": {
    "selected": [
      "org.chat"
    ],
    "deselected": []
  },
  "exclude": {
    "selected": [],
    "deselected": [
      "org.mail"
    ]
  }
}`;
const exchange = () => app.read(appBackupExchangeProvider);
/**
 * Without a text nothing is picked, which stands for a user who closes the picker.
 */
const importFile = (text?: string) => {
  if (text !== undefined) device.user.picks([{ name: "a.json", content: new TextEncoder().encode(text) }]);
  return exchange().importFile();
};

it("gives the user's selections out as they came in, by clipboard and by file", async () => {
  device.switches.turn({ clipboard: '{"include":{"selected":["org.chat"]},"exclude":{"deselected":["org.mail"]}}' });
  expect(await exchange().importClipboard()).toBe(true);
  expect(await exchange().exportClipboard()).toBe(true);
  expect(device.switches.now.clipboard).toBe(backup);

  expect(await exchange().exportFile()).toBe(true);
  const [file] = device.recorded.savedFiles;
  const text = new TextDecoder().decode(file?.content);
  // The file is encoded twice: its content is a JSON string that holds the JSON of the backup.
  expect([file?.name, text]).toEqual(["app-based routing.json", JSON.stringify(backup)]);
  // Takes org.chat away first, so that the import has something to bring back.
  await app.read(appProxyDataSourceProvider).clearAll("include");
  expect(await importFile(text)).toBe(true);
  await exchange().exportClipboard();
  expect(device.switches.now.clipboard).toBe(backup);
});

// The first text is the bare backup without the outer string. It parses to an object, `String`
// makes "[object Object]" of that, and `readBackup` can't parse it. Picking no file isn't an
// error, so no toast is expected.
it.each([
  ["a text in place of a file's text", backup, "Failed to import"],
  ["a list of numbers", JSON.stringify('{"include":{"selected":[1]}}'), "Failed to import"],
  ["an object that is no backup", JSON.stringify('{"region":"ir","include":null}'), "Failed to import"],
  ["no file", undefined, undefined],
])("changes nothing for %s", async (_, text, complaint) => {
  // Sets the state that must outlast the refused import; the next line drops the toasts of this
  // one.
  await importFile(JSON.stringify(backup));
  toasts.length = 0;
  expect(await importFile(text)).toBe(false);
  expect(toasts[0]).toBe(complaint);
  await exchange().exportClipboard();
  expect(device.switches.now.clipboard).toBe(backup);
});

it("tells when the selections can't be read", async () => {
  toasts.length = 0;
  // Every statement to the database fails until `mockRestore`, so both exports fail while they
  // read the selections, before there is any text to hand out.
  const store = vi.spyOn(platform.database, "execute").mockRejectedValue(new PlatformError("SQLITE_IOERR", "no"));
  expect(await exchange().exportClipboard()).toBe(false);
  expect(await exchange().exportFile()).toBe(false);
  store.mockRestore();
  expect(toasts).toEqual(["Failed to copy to clipboard", "Failed to create file"]);
});
