import { appLogger } from "../../../core/logger/logger.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import { Notifier } from "../../../core/state/notifier.ts";
import { notifierProvider } from "../../../core/state/provider.ts";
import { runningProfileIdProvider } from "../../connection/notifier/running_profile_id.ts";
import { proxyRepositoryProvider } from "../../proxy/data/proxy_repository.ts";
import { mainOutboundsNotifierProvider } from "../../proxy/notifier/main_outbounds_notifier.ts";
import { selectedServersProvider } from "../data/selected_servers.ts";

const logger = appLogger("SelectedServerKeeper");

/** Remembers the server that the user picks in a tunnel, and selects it again after an update has renamed it. */
export class SelectedServerKeeper extends Notifier<void> {
  #isSelecting = false;
  /** What was looked at last. */
  #seen: { readonly main: object; readonly id: string } | undefined;

  build(): void {
    this.ref.listen(runningProfileIdProvider, () => void this.#follow());
    this.ref.listen(mainOutboundsNotifierProvider, () => void this.#follow());
  }

  async #follow() {
    const { ref } = this;
    const [main] = ref.read(mainOutboundsNotifierProvider).value?.items ?? [];
    const id = ref.read(runningProfileIdProvider);
    if (!main || !id || this.#isSelecting) return;
    if (main === this.#seen?.main && id !== this.#seen.id) return; // the new profile's list is still to come
    this.#seen = { main, id };
    const servers = ref.read(selectedServersProvider);
    const { tag, newTag } = servers.of(id) ?? {};
    const selected = main.items.find((item) => item.tag === main.selected && !item.isGroup)?.tag;
    const isLost = newTag !== undefined && (selected === undefined || selected === tag);
    if (!isLost || ref.read(Preferences.autoModeSelectPending)) {
      if (newTag !== undefined || selected !== tag) servers.remember(id, selected);
      return;
    }
    if (!main.items.some((item) => item.tag === newTag)) return; // the tunnel hasn't loaded the update yet
    this.#isSelecting = true;
    const result = await ref.read(proxyRepositoryProvider).selectProxy(main.tag, newTag);
    this.#isSelecting = false;
    if (!result.ok) logger.warning("could not select the renamed server again", result.failure);
    servers.remember(id, result.ok ? newTag : undefined);
  }
}

/** Lives as long as someone who is there for the whole connection listens. */
export const selectedServerKeeperProvider = notifierProvider(() => new SelectedServerKeeper());
