import { lstatSync, mkdirSync, realpathSync } from "node:fs";
import { basename, dirname, isAbsolute, join, resolve, sep } from "node:path";
import type { AppDirectories } from "../../src/core/platform/files.ts";
import { PlatformError } from "../../src/core/platform/platform_error.ts";

/** The app's three directories, and the way to any path in them. */
export class AppFolders {
  readonly directories: AppDirectories;

  constructor(root: string) {
    const make = (name: string) => {
      mkdirSync(join(root, name), { recursive: true });
      return realpathSync(join(root, name));
    };
    this.directories = { baseDir: make("base"), tempDir: make("temp"), workingDir: make("working") };
  }

  /** Where the path leads once its links are followed; refused when that is outside. */
  follow(path: string) {
    const missing: string[] = [];
    let existing = resolve(path);
    while (!lstatSync(existing, { throwIfNoEntry: false })) {
      missing.unshift(basename(existing));
      existing = dirname(existing);
    }
    const real = join(realpathSync(existing), ...missing);
    const inside = Object.values(this.directories).some((root) => real === root || real.startsWith(root + sep));
    if (!inside || !isAbsolute(path)) {
      throw new PlatformError("outside_app", `${path} is outside of the app's directories`);
    }
    return real;
  }

  /** The entry at the path itself, even where that is a link. */
  entry(path: string) {
    const absolute = resolve(path);
    return join(this.follow(dirname(absolute)), basename(absolute));
  }
}
