import { appDirectoriesProvider } from "../../../core/directories/app_directories_provider.ts";
import type { Files } from "../../../core/platform/files.ts";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { requireValue } from "../../../core/state/async_value.ts";
import { provider } from "../../../core/state/provider.ts";

/** A log that the user may share; its name leads to its texts. */
export interface LogFile {
  readonly name: "errorLog" | "coreLog" | "coreCrash";
  readonly path: string;
  readonly size: number;
}

/** Of a longer log only the end is shared, in bytes: the core's can be larger than what the page can hold. */
export const sharedSize = 4 * 2 ** 20;

/** Where the log files lie. */
export class LogPathResolver {
  readonly #files: Files;
  readonly #workingDir: string;

  constructor(files: Files, workingDir: string) {
    this.#files = files;
    this.#workingDir = workingDir;
  }

  /** The app's errors of all runs. */
  appFile(): string {
    return `${this.#workingDir}/app.log`;
  }

  /** What the user last exported from the log in memory. */
  appExportFile(): string {
    return `${this.#workingDir}/app-logs.txt`;
  }

  coreFile(): string {
    return `${this.#workingDir}/data/box.log`;
  }

  /** What the core left behind when it last crashed, if it ever did. */
  async coreCrashFile(): Promise<string | null> {
    const folder = `${this.#workingDir}/crash_reports`;
    const crashes = (await this.#files.list(folder)).filter(({ isDirectory }) => isDirectory).map(({ name }) => name);
    for (const crash of crashes.sort().reverse()) {
      const path = `${folder}/${crash}/go.log`;
      if (await this.#files.info(path)) return path;
    }
    const single = `${this.#workingDir}/CrashReport-.log`;
    return (await this.#sizeOf(single)) > 0 ? single : null;
  }

  /** All of the above that hold something. */
  async sharedFiles(): Promise<LogFile[]> {
    const crash = await this.coreCrashFile();
    const files = [
      { name: "errorLog", path: this.appFile() },
      { name: "coreLog", path: this.coreFile() },
      ...(crash ? [{ name: "coreCrash", path: crash } as const] : []),
    ] as const;
    const withSizes = files.map(async (file) => ({ ...file, size: await this.#sizeOf(file.path) }));
    return (await Promise.all(withSizes)).filter(({ size }) => size > 0);
  }

  async #sizeOf(path: string) {
    return (await this.#files.info(path))?.size ?? 0;
  }
}

export const logPathResolverProvider = provider(
  (ref) =>
    new LogPathResolver(ref.watch(platformProvider).files, ref.watch(appDirectoriesProvider, requireValue).workingDir),
);
