import type { Files } from "../../../core/platform/files.ts";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { asyncProvider, family } from "../../../core/state/provider.ts";
import { runInWorker } from "../../../core/utils/async/worker_task.ts";
import { decodeTextBytes } from "../../../core/utils/text/decode_text.ts";
import { type ProfileProxy, profileProxies } from "../model/profile_proxy.ts";
import { activeProfileProvider } from "./active_profile.ts";
import { profilePathResolverProvider } from "./profile_path_resolver.ts";

/** The proxies of the configuration at that path, which a core needn't run; empty without a file. */
export async function readProfileProxies(files: Files, path: string): Promise<readonly ProfileProxy[]> {
  if (!(await files.info(path))) return [];
  const config = await files.read(path);
  if (typeof Worker === "undefined") return profileProxies(decodeTextBytes(config)); // outside of a page
  return runInWorker(new Worker(new URL("./profile_proxies_worker.ts", import.meta.url), { type: "module" }), config);
}

/** By a profile's id. Those of the active profile are read again when it was updated. */
export const profileProxyListProvider = family((id: string) =>
  asyncProvider(
    (ref) => {
      ref.watch(activeProfileProvider, ({ value }) => (value?.id === id ? value.lastUpdate : undefined));
      return readProfileProxies(ref.watch(platformProvider).files, ref.watch(profilePathResolverProvider).file(id));
    },
    { disposeDelay: 0 },
  ),
);

export const profileProxyCountProvider = family((id: string) =>
  asyncProvider(async (ref) => (await ref.watch(profileProxyListProvider(id).future)).length, { disposeDelay: 0 }),
);
