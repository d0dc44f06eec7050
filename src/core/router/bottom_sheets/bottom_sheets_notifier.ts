import { type ComponentType, createElement } from "react";
import { readTranslations } from "../../localization/translations_provider.ts";
import type { PickedFile } from "../../platform/device.ts";
import type { Ref } from "../../state/element.ts";
import { provider } from "../../state/provider.ts";
import { LinkParser } from "../../utils/link_parser.ts";
import { dialogNotifierProvider } from "../dialog/dialog_notifier.ts";
import { type Close, type OverlayFrame, overlaysProvider } from "../overlays.ts";

interface NewProfile {
  readonly url: string;
  /** Whether another app brought the link, so that the user is asked first. */
  readonly triggeredByDeepLink?: boolean;
}

/** Opens the app's bottom sheets over everything else, each loaded when first needed. */
export class BottomSheetsNotifier {
  readonly #ref: Ref;

  constructor(ref: Ref) {
    this.#ref = ref;
  }

  async showAddProfile({ url, triggeredByDeepLink = false }: NewProfile): Promise<void> {
    const { title, message } = readTranslations(this.#ref).dialogs.confirmation.addProfileByDeepLinkWarning;
    const question = { title, message: message({ host: hostOf(url) }) };
    if (triggeredByDeepLink && !(await this.#ref.read(dialogNotifierProvider).showConfirmation(question))) return;
    await (await this.#profiles()).addClipboard(url);
  }

  async showAddProfileFiles(files: readonly PickedFile[]): Promise<void> {
    if (files.length === 0) return;
    const { title, message } = readTranslations(this.#ref).dialogs.confirmation.addProfileFromFilesWarning;
    const question = { title, message: message({ names: files.map(({ name }) => name).join("\n") }) };
    if (!(await this.#ref.read(dialogNotifierProvider).showConfirmation(question))) return;
    await (await this.#profiles()).addFiles(files);
  }

  showQuickSettings(): Promise<void> {
    return this.#show(() => import("../../../features/quick_settings/widget/quick_settings_modal.tsx"));
  }

  async showProfilesOverview(): Promise<void> {
    const { DraggableSheet } = await import("../../widget/draggable_sheet.tsx");
    await this.#show(() => import("../../../features/profile/overview/profiles_modal.tsx"), DraggableSheet);
  }

  async #profiles() {
    const { addProfileNotifierProvider } = await import("../../../features/profile/notifier/add_profile_notifier.ts");
    return this.#ref.read(addProfileNotifierProvider.notifier);
  }

  /** A sheet is the default export of its file. */
  async #show(
    load: () => Promise<{ readonly default: ComponentType<{ close: Close<void> }> }>,
    Frame?: OverlayFrame,
  ): Promise<void> {
    const [{ default: Sheet }, { BottomSheet }] = await Promise.all([load(), import("../../widget/bottom_sheet.tsx")]);
    await this.#ref.read(overlaysProvider).show(Frame ?? BottomSheet, (close) => createElement(Sheet, { close }));
  }
}

export const bottomSheetsNotifierProvider = provider((ref) => new BottomSheetsNotifier(ref));

/** Whom the user is asked to trust; the whole text if it names nobody. */
function hostOf(link: string): string {
  const address = LinkParser.parse(link)?.url ?? link;
  try {
    return new URL(address).hostname || address;
  } catch {
    return address;
  }
}
