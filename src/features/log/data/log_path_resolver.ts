import { appDirectoriesProvider } from "../../../core/directories/app_directories_provider.ts";
import type { Files } from "../../../core/platform/files.ts";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { requireValue } from "../../../core/state/async_value.ts";
import { provider } from "../../../core/state/provider.ts";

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
    return (await this.#files.info(single))?.size ? single : null;
  }
}

export const logPathResolverProvider = provider(
  (ref) =>
    new LogPathResolver(ref.watch(platformProvider).files, ref.watch(appDirectoriesProvider, requireValue).workingDir),
);
