import { appLogger } from "../../../core/logger/logger.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import { Notifier } from "../../../core/state/notifier.ts";
import { notifierProvider } from "../../../core/state/provider.ts";
import { runNotesProvider } from "../../connection/data/run_notes.ts";
import { HotReloading } from "../../connection/model/connection_status.ts";
import { connectionNotifierProvider } from "../../connection/notifier/connection_notifier.ts";
import { proxyRepositoryProvider } from "../../proxy/data/proxy_repository.ts";
import { mainOutboundsNotifierProvider } from "../../proxy/notifier/main_outbounds_notifier.ts";
import { selectedServersProvider } from "../data/selected_servers.ts";

const logger = appLogger("SelectedServerKeeper");

/** Remembers the server that the user picks in a tunnel, and selects it again after an update has renamed it. */
export class SelectedServerKeeper extends Notifier<void> {
  #isSelecting = false;

  build(): void {
    this.ref.listen(connectionNotifierProvider, () => void this.#follow());
    this.ref.listen(mainOutboundsNotifierProvider, () => void this.#follow());
  }

  async #follow() {
    const { ref } = this;
    const [main] = ref.read(mainOutboundsNotifierProvider).value?.items ?? [];
    const isReloading = ref.read(connectionNotifierProvider).value instanceof HotReloading;
    const id = ref.read(runNotesProvider).run?.profileId;
    if (!main || !id || isReloading || this.#isSelecting) return;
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
