import type { AppChanges } from "../../../features/app_based_routing/notifier/share_app_changes.ts";
import { logPathResolverProvider } from "../../../features/log/data/log_path_resolver.ts";
import type { ServiceCheckDetailsProps } from "../../../features/proxy/service_check/service_check_details.tsx";
import { readTranslations } from "../../localization/translations_provider.ts";
import type { PickedFile } from "../../platform/device.ts";
import { provider } from "../../state/provider.ts";
import type { Ref } from "../../state/ref.ts";
import { LinkParser } from "../../utils/link_parser.ts";
import type { ConfirmationProps } from "../dialog/confirmation_dialog.tsx";
import { dialogNotifierProvider } from "../dialog/dialog_notifier.ts";
import { type LoadView, type OverlayFrame, overlaysProvider } from "../overlays.ts";

interface NewProfile {
  /** Added at once. */
  readonly url?: string;
  /** Whether another app brought the link, so that the user is asked first. */
  readonly triggeredByDeepLink?: boolean;
  /** Adds what is on the clipboard at once. */
  readonly paste?: boolean;
}

/** Opens the app's bottom sheets over everything else, each loaded when first needed. */
export class BottomSheetsNotifier {
  readonly #ref: Ref;

  constructor(ref: Ref) {
    this.#ref = ref;
  }

  async showAddProfile({ url, triggeredByDeepLink = false, paste }: NewProfile = {}): Promise<void> {
    if (url !== undefined && triggeredByDeepLink) {
      const { title, message } = readTranslations(this.#ref).dialogs.confirmation.addProfileByDeepLinkWarning;
      if (!(await this.#confirm({ title, message: message({ host: hostOf(url) }), key: url }))) return;
    }
    await this.#show(() => import("../../../features/profile/overview/add_profile_modal.tsx"), { url, paste });
  }

  async showAddProfileFiles(files: readonly PickedFile[]): Promise<void> {
    if (files.length === 0) return;
    const { title, message } = readTranslations(this.#ref).dialogs.confirmation.addProfileFromFilesWarning;
    const names = files.map(({ name }) => name).join("\n");
    if (!(await this.#confirm({ title, message: message({ names }) }))) return;
    await this.#show(() => import("../../../features/profile/overview/add_profile_modal.tsx"), { files });
  }

  showProfilesOverview(): Promise<void> {
    const load = () => import("../../../features/profile/overview/profiles_modal.tsx");
    return this.#show(load, {}, draggable("DraggableSheet"));
  }

  showQuickSettings(): Promise<void> {
    return this.#show(() => import("../../../features/quick_settings/widget/quick_settings_modal.tsx"), {});
  }

  /** Where the running connection fails, if it does. */
  showConnectionHealth(): Promise<void> {
    return this.#show(() => import("../../../features/connection/widget/connection_health_sheet.tsx"), {});
  }

  /** How one service was checked. */
  showServiceCheckDetails(details: ServiceCheckDetailsProps): Promise<void> {
    const load = () => import("../../../features/proxy/service_check/service_check_details.tsx");
    return this.#show(load, details, draggable("DetailsSheet"));
  }

  /** What the user would change in the automatic selection of apps. */
  showAppListShare(changes: AppChanges): Promise<void> {
    const load = () => import("../../../features/app_based_routing/widget/app_list_share_modal.tsx");
    return this.#show(load, changes, draggable("TallSheet"));
  }

  async showLogsShare(): Promise<void> {
    const files = await this.#ref.read(logPathResolverProvider).sharedFiles();
    await this.#show(() => import("../../../features/log/overview/logs_share_modal.tsx"), { files });
  }

  showLogsRecent(): Promise<void> {
    return this.#show(() => import("../../../features/log/overview/logs_recent_modal.tsx"), {});
  }

  #confirm(question: ConfirmationProps): Promise<boolean> {
    return this.#ref.read(dialogNotifierProvider).showConfirmation(question);
  }

  #show<P extends object>(
    load: LoadView<void, NoInfer<P>>,
    props: P,
    frame: Promise<OverlayFrame> = import("../../widget/bottom_sheet.tsx").then(({ BottomSheet }) => BottomSheet),
  ): Promise<void> {
    return this.#ref.read(overlaysProvider).load(load, props, frame);
  }
}

export const bottomSheetsNotifierProvider = provider((ref) => new BottomSheetsNotifier(ref));

const draggable = (frame: "DraggableSheet" | "DetailsSheet" | "TallSheet") =>
  import("../../widget/draggable_sheet.tsx").then((frames) => frames[frame]);

/** Whom the user is asked to trust; the whole text if it names nobody. */
function hostOf(link: string): string {
  const address = LinkParser.parse(link)?.url ?? link;
  try {
    return new URL(address).hostname || address;
  } catch {
    return address;
  }
}
