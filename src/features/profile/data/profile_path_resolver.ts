import { appDirectoriesProvider } from "../../../core/directories/app_directories_provider.ts";
import { requireValue } from "../../../core/state/async_value.ts";
import { provider } from "../../../core/state/provider.ts";

/** Where the profiles' configurations lie. */
export class ProfilePathResolver {
  readonly directory: string;

  constructor(workingDir: string) {
    this.directory = `${workingDir}/configs`;
  }

  /** What the core runs. */
  file(id: string): string {
    return `${this.directory}/${id}.json`;
  }

  /** What the core ran before an update, until that has ended. */
  formerFile(id: string): string {
    return this.file(`${id}.former.tmp`);
  }

  /** The profile whose former file has this name. */
  idOfFormer(name: string): string | undefined {
    return /^(.+)\.former\.tmp\.json$/.exec(name)?.[1];
  }

  /** New content, until the core has accepted or refused it. */
  tempFile(id: string): string {
    return this.file(`${id}.tmp`);
  }
}

export const profilePathResolverProvider = provider(
  (ref) => new ProfilePathResolver(ref.watch(appDirectoriesProvider, requireValue).workingDir),
);
