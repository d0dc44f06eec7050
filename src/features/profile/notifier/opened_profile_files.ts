/*
 * Fetches files that the system opened with the app and shows them in the sheet for adding
 * profiles. It starts once intro and login are done, takes what is already waiting, and then takes
 * again on each event from the host. An event is only a signal; the files come from a separate
 * "take" call.
 */
import { concatMap, onErrorResumeNext, startWith } from "rxjs";
import { appLogger } from "../../../core/logger/logger.ts";
import type { OpenedFile } from "../../../core/platform/channel_table.ts";
import type { PickedFile } from "../../../core/platform/device.ts";
import type { Files } from "../../../core/platform/files.ts";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import { bottomSheetsNotifierProvider } from "../../../core/router/bottom_sheets/bottom_sheets_notifier.ts";
import { provider } from "../../../core/state/provider.ts";
import type { Ref } from "../../../core/state/ref.ts";

const channel = "com.korvane.app/opened_files";
const mostBytes = 8 * 2 ** 20;

const logger = appLogger("OpenedProfileFiles");

/** Offers to add the files that the user opened with the app. Until the app can be used they wait at the host. */
export const openedProfileFilesProvider = provider((ref) => {
  if (!ref.watch(Preferences.introCompleted) || !ref.watch(Preferences.loggedIn)) return;
  // An error in the event stream ends the listening quietly instead of surfacing as an unhandled
  // error.
  const opened = onErrorResumeNext(ref.watch(platformProvider).channels.events(channel));
  // One take runs at a time and lasts until its sheet is closed. Events that arrive meanwhile
  // queue up, and their files wait at the host.
  const taking = opened
    .pipe(
      startWith("before the app listened"),
      concatMap(() => take(ref)),
    )
    .subscribe();
  ref.onDispose(() => taking.unsubscribe());
});

async function take(ref: Ref): Promise<void> {
  const { channels, files } = ref.read(platformProvider);
  try {
    const waiting = (await channels.invoke(channel, "take")) ?? [];
    const read = await Promise.all(waiting.map((file) => readOpened(files, file)));
    // Unreadable and oversized files are empty by now, so this drops them too. Exactly 8 MiB still
    // passes.
    const opened = read.filter(({ content }) => content.length > 0 && content.length <= mostBytes);
    if (opened.length === 0) return;
    logger.debug(`the system opened ${opened.length} file(s) with the app`);
    await ref.read(bottomSheetsNotifierProvider).showAddProfileFiles(opened);
  } catch (error) {
    logger.warning("could not take the files opened with the app", error);
  }
}

/** A file that can't be read comes back empty. A faulty shell may send null, or members of another type. */
async function readOpened(files: Files, file: OpenedFile | null): Promise<PickedFile> {
  const path = textOf(file?.path);
  const read = async () => {
    // The size is asked first so that a huge file isn't loaded into memory just to be dropped.
    const { size = 0 } = (await files.info(path)) ?? {};
    return size > mostBytes ? new Uint8Array() : files.read(path);
  };
  const content = file?.bytes instanceof Uint8Array ? file.bytes : await read().catch(() => new Uint8Array());
  // Falls back to the last part of the path, with either kind of slash: "C:\x\cfg.json" gives
  // "cfg.json".
  return { name: textOf(file?.name) || (path.split(/[/\\]/).at(-1) ?? ""), content };
}

const textOf = (value: unknown) => (typeof value === "string" ? value : "");
