import { appDirectoriesProvider } from "../../../core/directories/app_directories_provider.ts";
import { requireValue } from "../../../core/state/async_value.ts";
import { provider } from "../../../core/state/provider.ts";

/** Where the log files lie. */
export class LogPathResolver {
  readonly #workingDir: string;

  constructor(workingDir: string) {
    this.#workingDir = workingDir;
  }

  /** The app's errors of all runs. */
  appFile(): string {
    return `${this.#workingDir}/app.log`;
  }
}

export const logPathResolverProvider = provider(
  (ref) => new LogPathResolver(ref.watch(appDirectoriesProvider, requireValue).workingDir),
);
