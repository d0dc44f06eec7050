/*
 * Plays a host that hands over files, with a stubbed sheet that records the names offered and
 * stays open until `close` is called. It covers the wait for intro and login, the queue behind an
 * open sheet, and malformed entries.
 */
import { join } from "node:path";
import { afterAll, expect, test, vi } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { startForTest } from "../../../../testing/start_for_test.ts";
import { stub } from "../../../../testing/stub.ts";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import { bottomSheetsNotifierProvider } from "../../../core/router/bottom_sheets/bottom_sheets_notifier.ts";
import { openedProfileFilesProvider } from "./opened_profile_files.ts";

const device = createDevice();
afterAll(() => device.close());
const file = (name: string, size = 1) => ({ name, content: new Uint8Array(size) });

test("files that other apps open wait until the user is in, and then for each other", async () => {
  const offered: string[][] = [];
  let close = () => {};
  const showAddProfileFiles = (files: { name: string }[]) => {
    offered.push(files.map(({ name }) => name));
    return new Promise<void>((resolve) => {
      close = resolve;
    });
  };
  const app = await startForTest(device.connect(), [
    stub(bottomSheetsNotifierProvider, () => ({ showAddProfileFiles })),
  ]);
  const { channels, files } = app.read(platformProvider);
  const invoke = vi.spyOn(channels, "invoke");
  app.listen(openedProfileFilesProvider, () => {});

  // The empty file and the one a single byte above 8 MiB are left out, so only "early" is offered.
  device.user.opensFiles([file("early"), file("empty", 0), file("large", 8 * 2 ** 20 + 1)]);
  await app.read(Preferences.introCompleted.notifier).update(true);
  expect(invoke).not.toHaveBeenCalled();
  await app.read(Preferences.loggedIn.notifier).update(true);
  await expect.poll(() => offered).toEqual([["early"]]);

  device.user.opensFiles([file("second")]);
  device.user.opensFiles([file("third")]);
  // Gives a second sheet the time to appear, which it must not do while the first is open.
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(offered).toHaveLength(1);
  close();
  // The take for "second" fetches everything that waits, hence one sheet with both files.
  await expect.poll(() => offered).toEqual([["early"], ["second", "third"]]);

  // A host may also say where the app finds a file. What is no file doesn't hide the others.
  const { tempDir } = await files.directories();
  await files.write(join(tempDir, "cfg.json"), new Uint8Array(1));
  const paths = ["cfg.json", "gone.json"].map((name) => ({ path: join(tempDir, name) }));
  // Only the last of these is offered, with an empty name, since its bytes are valid. The text
  // "abc" is not accepted as bytes.
  const odd = [null, 7, { path: 7 }, { name: "text", bytes: "abc" }, { name: 7, path: null, bytes: new Uint8Array(1) }];
  // The take still pending for "third" gets the null; the one for the event below gets the list.
  invoke.mockResolvedValueOnce(null).mockResolvedValueOnce([...odd, ...paths]);
  close();
  device.user.opensFiles([]);
  await expect.poll(() => offered.at(-1)).toEqual(["", "cfg.json"]);
  app.dispose();
});
