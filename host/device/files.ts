/*
 * Carries out the app's file calls with Node's synchronous functions and hands the results out as
 * promises. Paths from the app go through the folders first, by follow for access and by entry for
 * removal, and may be refused there. The work is done inside attempt, which has no await and so
 * finishes before it returns its promise. Errors leave it as PlatformError.
 */
import {
  appendFileSync,
  closeSync,
  existsSync,
  fstatSync,
  lstatSync,
  mkdirSync,
  openSync,
  readdirSync,
  readFileSync,
  readSync,
  rmSync,
  type Stats,
  statSync,
} from "node:fs";
import { basename, join } from "node:path";
import type { FileErrorCode, FileInfo, Files } from "../../src/core/platform/files.ts";
import { PlatformError } from "../../src/core/platform/platform_error.ts";
import type { AppFolders } from "./app_folders.ts";
import { plainBytes } from "./plain_bytes.ts";
import { replaceFile } from "./replace_file.ts";

/** Every call is carried out at once, so that calls take effect in their order even when nobody waits for them. */
export function createFiles(folders: AppFolders): Files {
  return {
    directories: () =>
      attempt(() => {
        for (const directory of Object.values(folders.directories)) mkdirSync(directory, { recursive: true });
        return folders.directories;
      }),
    read: (path, last) =>
      attempt(() =>
        plainBytes(last === undefined ? readFileSync(folders.follow(path)) : readEnd(folders.follow(path), last)),
      ),
    contains: (path, texts) =>
      attempt(() => {
        const file = folders.follow(path);
        // A missing file counts as empty here, where read would fail with "not_found".
        const content = existsSync(file) ? readFileSync(file) : "";
        return texts.some((text) => content.includes(text));
      }),
    write: (path, content, options) => attempt(() => replaceFile(folders.follow(path), content, options)),
    append: (path, content) => attempt(() => appendFileSync(folders.follow(path), content)),
    copy: (from, to) =>
      attempt(() => {
        const source = folders.follow(from);
        // The mask picks the rights of group and others: 0o600 leaves 0, so the copy is for the
        // owner only, while 0o644 leaves 0o044 and isn't.
        const ownerOnly = (statSync(source).mode & 0o077) === 0;
        replaceFile(folders.follow(to), readFileSync(source), { ownerOnly });
      }),
    info: (path) =>
      attempt(() => {
        const stats = statSync(folders.follow(path), { throwIfNoEntry: false });
        return stats ? describe(basename(path), stats) : null;
      }),
    list: (directory) =>
      attempt(() => {
        const path = folders.follow(directory);
        if (!statSync(path, { throwIfNoEntry: false })) return [];
        // lstat describes a link itself, so a link that leads nowhere doesn't make the whole list
        // fail.
        return readdirSync(path).map((name) => describe(name, lstatSync(join(path, name))));
      }),
    makeDirectory: (path) => attempt(() => void mkdirSync(folders.follow(path), { recursive: true })),
    // entry instead of follow lets a link be removed without touching its target, and force makes
    // a missing file no error.
    remove: (path) => attempt(() => rmSync(folders.entry(path), { recursive: true, force: true })),
  };
}

async function attempt<T>(work: () => T): Promise<T> {
  try {
    return work();
  } catch (error) {
    // Errors that already carry a code for the app, such as "outside_app", must not be turned into
    // "other".
    if (error instanceof PlatformError) throw error;
    const { code, message } = error as NodeJS.ErrnoException;
    throw new PlatformError((code === "ENOENT" ? "not_found" : "other") satisfies FileErrorCode, message);
  }
}

const describe = (name: string, stats: Stats): FileInfo => ({
  name,
  isDirectory: stats.isDirectory(),
  size: stats.size,
  modified: Math.round(stats.mtimeMs),
});

function readEnd(path: string, length: number) {
  const file = openSync(path, "r");
  try {
    const { size } = fstatSync(file);
    const end = Buffer.alloc(Math.min(length, size));
    // For a size of 8 and a length of 5, reading starts at 3; for a length of 100 the buffer has 8
    // bytes and reading starts at 0. If the file shrinks after its size was taken, subarray cuts
    // off the unfilled end.
    return end.subarray(0, readSync(file, end, 0, end.length, size - end.length));
  } finally {
    closeSync(file);
  }
}
