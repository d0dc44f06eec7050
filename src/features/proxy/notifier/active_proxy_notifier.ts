/*
 * Tells which outbound the traffic leaves by and carries out what is asked of it: tests of delay
 * and speed, and the switch to the fastest. The state is derived from the main outbounds and the
 * chain's status; no action sets it, so an outcome shows only once those providers have news. The
 * actions share one private method that gives haptic feedback, runs the request and reports a
 * failure.
 */
import { hapticServiceProvider } from "../../../core/haptic/haptic_service.ts";
import type { Translations } from "../../../core/localization/translations.ts";
import { readTranslations } from "../../../core/localization/translations_provider.ts";
import { appLogger } from "../../../core/logger/logger.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import { type AsyncValue, asyncLoading } from "../../../core/state/async_value.ts";
import { Notifier } from "../../../core/state/notifier.ts";
import { notifierProvider } from "../../../core/state/provider.ts";
import { Throttler } from "../../../core/utils/async/throttler.ts";
import type { OutboundInfo } from "../../../korvanecore/generated/kcore/outbounds_pb.ts";
import { runningChainStatusProvider } from "../../connection/data/running_options.ts";
import { type ProxyRepository, proxyRepositoryProvider } from "../data/proxy_repository.ts";
import { activeOutbound, mainOutboundsNotifierProvider } from "./main_outbounds_notifier.ts";
import { uploadTestBytes } from "./speed_test_size.ts";

const logger = appLogger("ActiveProxyNotifier");

/** The outbound that the traffic leaves by; an empty one while the core does not run. */
export class ActiveProxyNotifier extends Notifier<AsyncValue<OutboundInfo>> {
  readonly #throttler = new Throttler(1000);

  build(): AsyncValue<OutboundInfo> {
    const chain = this.ref.watch(runningChainStatusProvider);
    const outbounds = this.ref.watch(mainOutboundsNotifierProvider);
    // Replaces the list by the one outbound and keeps the rest of the state as it was. A state
    // without a value, even one that holds an error, becomes loading.
    const { value, ...state } = outbounds;
    return value ? ({ ...state, value: activeOutbound(value, chain) } as AsyncValue<OutboundInfo>) : asyncLoading;
  }

  /** Tests the delay, once a second at most. */
  urlTest(): void {
    this.#throttler.call(() => {
      if (this.state.kind !== "data") return;
      void this.#ask(
        "error testing group",
        ({ pages }) => pages.proxies.testFailed,
        (core) => core.urlTest(""),
      );
    });
  }

  /** Lets the main group pick the fastest proxy by itself. */
  switchToLowest(groupTag: string): Promise<void> {
    const text = ({ pages }: Translations) => pages.proxies.switchFailed;
    const outbounds = this.ref.read(mainOutboundsNotifierProvider.notifier);
    // The choice is made through the notifier of the outbounds, so the repository that the action
    // is handed is not needed here.
    return this.#ask("error switching to lowest", text, () => outbounds.select(groupTag, "lowest"));
  }

  uploadTest(): Promise<void> {
    const size = uploadTestBytes(this.ref);
    return this.#ask("error testing upload", speedTestFailed, (core) => core.uploadTest("", size));
  }

  downloadTest(): Promise<void> {
    const size = uploadTestBytes(this.ref);
    return this.#ask("error testing download", speedTestFailed, (core) => core.downloadTest("", size));
  }

  /**
   * A failure that comes back as a result is logged with the complaint and shown as the text. The
   * promise then resolves just as after a success, so callers can't tell the two apart.
   */
  async #ask(
    complaint: string,
    text: (t: Translations) => string,
    action: (core: ProxyRepository) => ReturnType<ProxyRepository["urlTest"]>,
  ) {
    // This is awaited, so the core is asked only after the feedback.
    await this.ref.read(hapticServiceProvider).lightImpact();
    const result = await action(this.ref.read(proxyRepositoryProvider));
    if (result.ok) return;
    logger.warning(complaint, result.failure);
    this.ref.read(inAppNotificationControllerProvider).showErrorToast(text(readTranslations(this.ref)));
  }
}

/**
 * Can stand below the class because it is read only when a speed test is started, after the module
 * has loaded.
 */
const speedTestFailed = ({ pages }: Translations) => pages.proxies.upload.failed;

export const activeProxyNotifierProvider = notifierProvider(() => new ActiveProxyNotifier());
