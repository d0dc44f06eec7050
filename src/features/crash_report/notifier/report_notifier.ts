import { readTranslations } from "../../../core/localization/translations_provider.ts";
import { appLogger } from "../../../core/logger/logger.ts";
import { releases } from "../../../core/model/app_info_entity.ts";
import { appInfoProvider } from "../../../core/model/app_info_provider.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import { requireValue } from "../../../core/state/async_value.ts";
import { Notifier } from "../../../core/state/notifier.ts";
import { family, notifierProvider } from "../../../core/state/provider.ts";
import { uriUtilsProvider } from "../../../core/utils/device/uri_utils.ts";
import { readableOsVersion } from "../../../core/utils/format/readable_os_version.ts";
import { telegramReportLinkFor } from "../../common/data/report_link.ts";
import { traceSessionProvider } from "../../log/data/trace_session_notifier.ts";
import { saveFileAs } from "../../log/notifier/save_file_as.ts";
import { diagnosticsSenderProvider } from "../data/diagnostics_sender.ts";
import { githubIssueUrl } from "../data/github_issue_url.ts";
import { mailLink } from "../data/mail_link.ts";
import type { DiagnosticsBundle } from "../model/diagnostics_bundle.ts";
import { crashReportNotifierProvider, type OfferedCrash } from "./crash_report_notifier.ts";
import { diagnosticsExporterProvider } from "./diagnostics_exporter.ts";
import { reportDraftProvider } from "./report_draft_notifier.ts";

/** What a report is about: the crash that the user is asked about, or what they noticed themselves. */
export type ReportSubject = "crash" | "problem";

/** Where a report can go; "korvane" is an upload, and "local" nowhere. */
export type ReportChannel = "telegram" | "korvane" | "email" | "github" | "local";

export interface ReportState {
  readonly page: "trace" | "write" | "send";
  readonly crash: OfferedCrash | null;
  readonly channel: ReportChannel;
  readonly bundle: DiagnosticsBundle | "preparing" | "failed";
  /** Whether the user has the file. */
  readonly isSaved: boolean;
  /** Whose apps were opened. */
  readonly opened: readonly ReportChannel[];
  readonly upload: "sending" | "sent" | "failed" | null;
}

/** Long enough to read what happens to the logs, in milliseconds. */
const shortestPreparation = 920;

const untouched = { bundle: "preparing", isSaved: false, opened: [], upload: null } as const;

const logger = appLogger("ReportDialog");

/** A report from its first word to its delivery; it lives as long as its dialog. */
export class ReportNotifier extends Notifier<ReportState> {
  readonly #subject: ReportSubject;
  /** Goes up with each bundle and each return to the text: what is still done with an earlier one doesn't count. */
  #attempt = 0;

  constructor(subject: ReportSubject) {
    super();
    this.#subject = subject;
  }

  build(): ReportState {
    const { ref } = this;
    ref.onDispose(() => this.#end());
    const isAboutCrash = this.#subject === "crash";
    return {
      page: isAboutCrash || ref.read(traceSessionProvider) ? "write" : "trace",
      crash: isAboutCrash ? ref.read(crashReportNotifierProvider) : null,
      channel: "telegram",
      ...untouched,
    };
  }

  write(): void {
    this.#attempt++;
    this.state = { ...this.state, page: "write" };
  }

  choose(channel: ReportChannel): void {
    this.state = { ...this.state, channel };
  }

  /** Packs the report, with what the user has written by now. */
  async prepare(): Promise<void> {
    const attempt = ++this.#attempt;
    this.state = { ...this.state, page: "send", ...untouched };
    const packing = this.ref.read(diagnosticsExporterProvider).export(this.#description);
    const seen = new Promise((resolve) => setTimeout(resolve, shortestPreparation));
    const bundle = await packing.catch((error) => {
      logger.error("preparing the diagnostics failed", error);
      return "failed" as const;
    });
    await seen;
    this.#change(attempt, { bundle });
  }

  async save(): Promise<void> {
    const { bundle } = this.state;
    if (typeof bundle === "string") return;
    const attempt = this.#attempt;
    if (await saveFileAs(this.ref, bundle.path)) this.#change(attempt, { isSaved: true });
  }

  /** For who wants to look inside; counts as no delivery. */
  async saveUnencrypted(): Promise<void> {
    try {
      const exporter = this.ref.read(diagnosticsExporterProvider);
      const { path } = await exporter.export(this.#description, { unencrypted: true });
      await saveFileAs(this.ref, path);
    } catch (error) {
      logger.error("preparing the unencrypted copy failed", error);
      const { fileSaveFailed } = readTranslations(this.ref).pages.logs;
      this.ref.read(inAppNotificationControllerProvider).showErrorToast(fileSaveFailed);
    }
  }

  async upload(): Promise<void> {
    const { bundle } = this.state;
    if (typeof bundle === "string") return;
    const attempt = this.#attempt;
    this.#change(attempt, { upload: "sending" });
    const isSent = await this.ref.read(diagnosticsSenderProvider).send(bundle);
    this.#change(attempt, { upload: isSent ? "sent" : "failed" });
  }

  /** Opens the app that takes the report on the chosen way. */
  async open(): Promise<void> {
    const { channel } = this.state;
    const attempt = this.#attempt;
    const isOpened = await this.ref.read(uriUtilsProvider).tryLaunch(await this.#linkTo(channel));
    if (isOpened) this.#change(attempt, { opened: [...this.state.opened, channel] });
  }

  async #linkTo(channel: ReportChannel): Promise<string> {
    const { crash } = this.state;
    const excerpt = crash?.excerpt;
    if (channel === "telegram") return telegramReportLinkFor(this.ref, crash ? "crash" : "bug");
    if (channel === "email") {
      const { subject, problemSubject } = readTranslations(this.ref).dialogs.crashReport;
      return mailLink(crash ? subject : problemSubject, this.#description, excerpt?.text ?? "");
    }
    const { version, buildNumber, release, operatingSystemVersion } = requireValue(this.ref.read(appInfoProvider));
    return githubIssueUrl({
      description: this.#description,
      crash: excerpt,
      os: readableOsVersion(operatingSystemVersion),
      version: `${version} (${buildNumber}) ${releases[release]}`,
    });
  }

  get #description(): string {
    return this.ref.read(reportDraftProvider);
  }

  #change(attempt: number, change: Partial<ReportState>) {
    if (attempt === this.#attempt) this.state = { ...this.state, ...change };
  }

  /** What is not delivered stays written down for the next time. */
  #end() {
    const { bundle, isSaved, opened, upload } = this.state;
    const session = this.ref.read(traceSessionProvider.notifier);
    if (typeof bundle !== "string" && session.active) void session.stop();
    if (isSaved || opened.length > 0 || upload === "sent") void this.ref.read(reportDraftProvider.notifier).clear();
  }
}

export const reportProvider = family((subject: ReportSubject) =>
  notifierProvider(() => new ReportNotifier(subject), { disposeDelay: 0 }),
);
