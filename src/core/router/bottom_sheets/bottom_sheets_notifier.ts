import type { AppChanges } from "../../../features/app_based_routing/notifier/share_app_changes.ts";
import { logPathResolverProvider } from "../../../features/log/data/log_path_resolver.ts";
import type { ServiceCheckDetailsProps } from "../../../features/proxy/service_check/service_check_details.tsx";
import { readTranslations } from "../../localization/translations_provider.ts";
import type { PickedFile } from "../../platform/device.ts";
import { provider } from "../../state/provider.ts";
import type { Ref } from "../../state/ref.ts";
import { LinkParser } from "../../utils/addresses/link_parser.ts";
import type { ConfirmationProps } from "../dialog/confirmation_dialog.tsx";
import { dialogNotifierProvider } from "../dialog/dialog_notifier.ts";
import { type LoadView, type OverlayFrame, overlaysProvider } from "../overlays.ts";

interface NewProfile {
  /** The sheet starts adding this link once it has opened. */
  readonly url?: string;
  /** True when another app sent the link. The user is then asked first. */
  readonly triggeredByDeepLink?: boolean;
  /** If true, the sheet starts adding the clipboard's content once it has opened. */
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
      if (!(await this.#confirm({ title, message: message({ host: sourceOf(url) }), key: url }))) return;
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

  /** Shows the health of the running connection, and where it fails if it does. */
  showConnectionHealth(): Promise<void> {
    return this.#show(() => import("../../../features/connection/widget/connection_health_sheet.tsx"), {});
  }

  /** Shows the details of one service check. */
  showServiceCheckDetails(details: ServiceCheckDetailsProps): Promise<void> {
    const load = () => import("../../../features/proxy/service_check/service_check_details.tsx");
    return this.#show(load, details, draggable("DetailsSheet"));
  }

  /** Lets the user share their changes to the automatic selection of apps. */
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
    frame: Promise<OverlayFrame> = import("../../widget/sheets/bottom_sheet.tsx").then(
      ({ BottomSheet }) => BottomSheet,
    ),
  ): Promise<void> {
    return this.#ref.read(overlaysProvider).load(load, props, frame);
  }
}

export const bottomSheetsNotifierProvider = provider((ref) => new BottomSheetsNotifier(ref));

const draggable = (frame: "DraggableSheet" | "DetailsSheet" | "TallSheet") =>
  import("../../widget/sheets/draggable_sheet.tsx").then((frames) => frames[frame]);

/** An import link without a readable host is named without its content, which may hold secrets. */
const sourceOf = (link: string) => LinkParser.host(link) ?? link.replace(/(\/\/import)\b.*/is, "$1");
