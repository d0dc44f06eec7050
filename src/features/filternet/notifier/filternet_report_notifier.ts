import { concatMap, type Subscription } from "rxjs";
import { appDirectoriesProvider } from "../../../core/directories/app_directories_provider.ts";
import { localePreferencesProvider } from "../../../core/localization/locale_preferences.ts";
import { appLogger } from "../../../core/logger/logger.ts";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { Notifier } from "../../../core/state/notifier.ts";
import { notifierProvider, provider } from "../../../core/state/provider.ts";
import { toLocalIso } from "../../../core/utils/format/local_iso.ts";
import type { FilternetReportEvent } from "../../../korvanecore/generated/kcore/network_tests_pb.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";
import { NoReport, untilDone } from "../../../korvanecore/until_done.ts";
import { isDisconnectedProvider } from "../../connection/notifier/is_disconnected.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";

export type FilternetReportState =
  | { readonly kind: "idle" }
  /** `stage` is the core's name of what it does. */
  | { readonly kind: "running"; readonly percent: number; readonly stage: string }
  /** `file` is the path of the report, a web page. */
  | { readonly kind: "done"; readonly file: string }
  | { readonly kind: "failed"; readonly error: unknown };

const logger = appLogger("FilternetReportNotifier");

/** What the core can write reports in, and for. */
const filternetReportRequestProvider = provider(
  (ref) => {
    const region = ref.watch(ConfigOptions.region);
    return {
      lang: ref.watch(localePreferencesProvider) === "fa" ? "fa" : "en",
      region: region === "ir" || region === "cn" || region === "ru" ? region : "global",
    };
  },
  { disposeDelay: 0 },
);

/** Has the core measure the internet and its filtering, for which the tunnel must be down. */
export class FilternetReportNotifier extends Notifier<FilternetReportState> {
  #run: Subscription | undefined;

  build(): FilternetReportState {
    this.ref.onDispose(() => this.#run?.unsubscribe());
    this.ref.listen(isDisconnectedProvider, (_, isDisconnected) => {
      if (!isDisconnected && this.state.kind === "running") this.stop();
    });
    return { kind: "idle" };
  }

  start(): void {
    if (this.state.kind === "running") return;
    this.state = { kind: "running", percent: 0, stage: "" };
    const request = this.ref.read(filternetReportRequestProvider);
    const events = untilDone(this.ref.read(korvaneCoreServiceProvider).filternetReport(request));
    this.#run = events.pipe(concatMap((event) => this.#stateAfter(event))).subscribe({
      next: (state) => {
        this.state = state;
      },
      error: (error) => {
        logger.warning("filternet report failed", error);
        this.state = { kind: "failed", error };
      },
    });
  }

  stop(): void {
    this.#run?.unsubscribe();
    this.state = { kind: "idle" };
  }

  async #stateAfter({ done, percent, stage, html }: FilternetReportEvent): Promise<FilternetReportState> {
    if (!done) return { kind: "running", percent, stage };
    if (html.length === 0) throw new NoReport();
    return { kind: "done", file: await this.#write(html) };
  }

  /** Gives the path. */
  async #write(html: Uint8Array): Promise<string> {
    const { tempDir } = await this.ref.read(appDirectoriesProvider.future);
    const [date, time] = toLocalIso(new Date())
      .replace(/[-:]|\..*/g, "")
      .split("T");
    const file = `${tempDir}/filternet-report-${date}-${time}.html`;
    await this.ref.read(platformProvider).files.write(file, html);
    return file;
  }
}

export const filternetReportNotifierProvider = notifierProvider(() => new FilternetReportNotifier(), {
  disposeDelay: 0,
});
