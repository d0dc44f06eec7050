import type { ReportSubject } from "../../../features/crash_report/notifier/report_notifier.ts";
import type { ProfileEntity } from "../../../features/profile/model/profile_entity.ts";
import type { ProfileProxy } from "../../../features/profile/model/profile_proxy.ts";
import type { Shared } from "../../../features/profile/share/share_profile_dialog.tsx";
import type { DownloadFailureProps } from "../../../features/profile/widget/failures/download_failure_dialog.tsx";
import type { InvalidProfileProps } from "../../../features/profile/widget/failures/invalid_profile_dialog.tsx";
import type { KeepTopChoice, KeepTopDialogProps } from "../../../features/proxy/keep_top/keep_top_dialog.tsx";
import type { DeepSearchChoice } from "../../../features/proxy/widget/deep_search_dialog.tsx";
import type { SpeedTestProps, SpeedTestTarget } from "../../../features/proxy/widget/speed_test/speed_test_dialog.tsx";
import { ConfigOptions } from "../../../features/settings/data/config_options.ts";
import type { OutboundInfo } from "../../../korvanecore/generated/kcore/outbounds_pb.ts";
import type { ChainMode } from "../../../singbox/model/chain_mode.ts";
import type { PresentedError } from "../../model/failure.ts";
import { Preferences } from "../../preferences/preferences.ts";
import { provider } from "../../state/provider.ts";
import type { Ref } from "../../state/ref.ts";
import { type LoadView, overlaysProvider } from "../overlays.ts";
import type { ConfirmationProps } from "./confirmation_dialog.tsx";
import { disableExperimentalFeatureNoticeProvider } from "./experimental_feature_notice.ts";
import type { FreeProfileConsentProps } from "./free_profile_consent_dialog.tsx";
import type { NewVersionProps } from "./new_version_dialog.tsx";
import type { SettingCheckboxProps } from "./setting_checkbox_dialog.tsx";
import type { SettingInputProps } from "./setting_input_dialog.tsx";
import type { SettingPickerProps } from "./setting_picker_dialog.tsx";
import type { SettingRadioProps } from "./setting_radio_dialog.tsx";
import type { SettingTextProps } from "./setting_text_dialog.tsx";
import type { SettingsSliderProps } from "./settings_slider_dialog.tsx";

const chainConsents = { psiphon: Preferences.psiphonConsentGiven, warp: Preferences.warpConsentGiven };

/**
 * Opens the app's dialogs over everything else, each loaded when first needed. A dismissed dialog resolves with
 * undefined, or with false if it asks a yes/no question.
 */
export class DialogNotifier {
  readonly #ref: Ref;

  constructor(ref: Ref) {
    this.#ref = ref;
  }

  /**
   * Shows a feature's own dialog: `_show(() => import("../widget/credentials_dialog.tsx"), { title })`. `signal`
   * dismisses it when its question is no longer needed.
   */
  _show<T, P extends object>(
    load: LoadView<T, NoInfer<P>>,
    props: P,
    frame: "DialogFrame" | "FullScreenFrame" | "LargeFrame" = "DialogFrame",
    signal?: AbortSignal,
  ): Promise<T | undefined> {
    const Frame = import("./dialog_frame.tsx").then((frames) => frames[frame]);
    return this.#ref.read(overlaysProvider).load(load, props, Frame, signal);
  }

  /** Whether the user has accepted the terms of the service behind a chain hop, if it has any. */
  hasChainConsent(engine: ChainMode): boolean {
    return engine === "profile" || this.#ref.read(chainConsents[engine]);
  }

  /** Asks for that consent, unless it was given. */
  async askChainConsent(engine: ChainMode, signal?: AbortSignal): Promise<boolean> {
    if (engine === "profile" || this.hasChainConsent(engine)) return true;
    const isGiven = await this._show(() => import("./chain_license_dialog.tsx"), { engine }, undefined, signal);
    if (isGiven) await this.#ref.read(chainConsents[engine].notifier).update(true);
    return isGiven ?? false;
  }

  /** Warns about enabled experimental features if needed, and resolves with whether to go on connecting. */
  async showExperimentalFeatureNotice(): Promise<boolean> {
    const isNeeded =
      this.#ref.read(ConfigOptions.hasExperimentalFeatures) &&
      !this.#ref.read(disableExperimentalFeatureNoticeProvider);
    return !isNeeded || ((await this._show(() => import("./experimental_feature_notice_dialog.tsx"), {})) ?? false);
  }

  async showConfirmation(question: ConfirmationProps): Promise<boolean> {
    return (await this._show(() => import("./confirmation_dialog.tsx"), question)) ?? false;
  }

  showCustomAlertFromErr(error: PresentedError): Promise<void> {
    return this._show(() => import("./custom_alert_dialog.tsx"), error);
  }

  showDownloadFailure(failure: DownloadFailureProps): Promise<void> {
    return this._show(() => import("../../../features/profile/widget/failures/download_failure_dialog.tsx"), failure);
  }

  showInvalidProfile(content: InvalidProfileProps): Promise<void> {
    return this._show(() => import("../../../features/profile/widget/failures/invalid_profile_dialog.tsx"), content);
  }

  showNoActiveProfile(): Promise<void> {
    return this._show(() => import("./no_active_profile_dialog.tsx"), {});
  }

  async showFreeProfileConsent(terms: FreeProfileConsentProps): Promise<boolean> {
    return (await this._show(() => import("./free_profile_consent_dialog.tsx"), terms)) ?? false;
  }

  /** Asks what closing the window is to do, and does it. */
  showWindowClosing(): Promise<void> {
    return this._show(() => import("./window_closing_dialog.tsx"), {});
  }

  showNewVersion(offer: NewVersionProps): Promise<void> {
    return this._show(() => import("./new_version_dialog.tsx"), offer);
  }

  showReportProblem(): Promise<void> {
    return this.#showReport("problem");
  }

  /** Shows the report dialog for the crash that was detected. */
  showCrashReport(): Promise<void> {
    return this.#showReport("crash");
  }

  #showReport(subject: ReportSubject): Promise<void> {
    return this._show(() => import("../../../features/crash_report/widget/report_dialog.tsx"), { subject });
  }

  showSortProfiles(): Promise<void> {
    return this._show(() => import("../../../features/profile/widget/sort_profiles_dialog.tsx"), {});
  }

  showShareProfile(shared: Shared): Promise<void> {
    return this._show(() => import("../../../features/profile/share/share_profile_dialog.tsx"), { shared });
  }

  showShareProxy(name: string, load: () => Promise<string>): Promise<void> {
    return this.showShareProfile({ kind: "proxy", name, load });
  }

  /** Explains how apps on this device use the proxy. `onPick` is true right after the user chose the proxy mode. */
  showLocalProxy({ onPick = false } = {}): Promise<void> {
    return this._show(() => import("../../../features/local_proxy/widget/proxy_dialog.tsx"), { onPick });
  }

  /** Explains how other devices on the local network use the proxy. */
  showLanSharingQr(): Promise<void> {
    return this._show(() => import("../../../features/local_proxy/widget/proxy_dialog.tsx"), {
      startsOnOtherDevices: true,
    });
  }

  /** Offers a deep search after a normal one found no way through. `region` is the exit region of a Psiphon hop. */
  async showDeepSearch(name: string, region?: string): Promise<DeepSearchChoice> {
    const load = () => import("../../../features/proxy/widget/deep_search_dialog.tsx");
    return (await this._show(load, { name, region })) ?? "notNow";
  }

  showProxyInfo(outbound: OutboundInfo): Promise<void> {
    return this._show(() => import("../../../features/proxy/widget/info/proxy_info_dialog.tsx"), {
      tag: outbound.tag,
      read: () => outbound,
    });
  }

  showKeepTop(choice: KeepTopDialogProps): Promise<KeepTopChoice | undefined> {
    return this._show(() => import("../../../features/proxy/keep_top/keep_top_dialog.tsx"), choice);
  }

  /** Lets the user pick the only proxies to run, and resolves with their tags. */
  showKeepTags(profile: ProfileEntity, proxies: readonly ProfileProxy[]): Promise<readonly string[] | undefined> {
    const load = () => import("../../../features/proxy/hand_pick/keep_tags_dialog.tsx");
    return this._show(load, { profile, proxies }, "LargeFrame");
  }

  /** Shows the speed test's options, and resolves with whether the user confirmed them. */
  async showSpeedTest(plan: Pick<SpeedTestProps, "count" | "start">): Promise<boolean> {
    const load = () => import("../../../features/proxy/widget/speed_test/speed_test_dialog.tsx");
    return (await this._show(load, plan)) !== undefined;
  }

  /** Shows the speed test's options, and resolves with whether to test the picked proxies or all shown ones. */
  showPickerSpeedTest(chosenCount: number, count: number): Promise<SpeedTestTarget | undefined> {
    const load = () => import("../../../features/proxy/widget/speed_test/speed_test_dialog.tsx");
    return this._show(load, { chosenCount, count, start: true });
  }

  /** Scans a QR code with the camera or from a picture and resolves with its text. `hint` says where to find one. */
  showQrScanner(hint?: string): Promise<string | undefined> {
    const load = () => import("../../../features/qr_image/widget/qr_code_scanner_dialog.tsx");
    return this._show(load, { hint }, "FullScreenFrame");
  }

  /** Lets the user choose among several scanned texts. */
  showQrCodes(texts: readonly string[]): Promise<readonly string[] | undefined> {
    return this._show(() => import("../../../features/profile/widget/add/qr_codes_dialog.tsx"), { texts });
  }

  // The setting dialogs resolve with the new value, and the caller stores it.

  showSettingText(setting: SettingTextProps): Promise<string | undefined> {
    return this._show(() => import("./setting_text_dialog.tsx"), setting);
  }

  showSettingInput<T>(setting: SettingInputProps<T>): Promise<T | undefined> {
    return this._show<T, SettingInputProps<T>>(() => import("./setting_input_dialog.tsx"), setting);
  }

  showSettingPicker<T>(setting: SettingPickerProps<T>): Promise<T | undefined> {
    return this._show<T, SettingPickerProps<T>>(() => import("./setting_picker_dialog.tsx"), setting);
  }

  showSettingRadio<T>(setting: SettingRadioProps<T>): Promise<T | undefined> {
    return this._show<T, SettingRadioProps<T>>(() => import("./setting_radio_dialog.tsx"), setting);
  }

  showSettingCheckbox<T extends string>(setting: SettingCheckboxProps<T>): Promise<readonly T[] | undefined> {
    return this._show<readonly T[], SettingCheckboxProps<T>>(() => import("./setting_checkbox_dialog.tsx"), setting);
  }

  showSettingSlider(setting: SettingsSliderProps): Promise<number | undefined> {
    return this._show(() => import("./settings_slider_dialog.tsx"), setting);
  }
}

export const dialogNotifierProvider = provider((ref) => new DialogNotifier(ref));
