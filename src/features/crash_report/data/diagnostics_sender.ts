import { filter, firstValueFrom, of } from "rxjs";
import { appLogger } from "../../../core/logger/logger.ts";
import type { Platform } from "../../../core/platform/platform.ts";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { provider } from "../../../core/state/provider.ts";
import type { DiagnosticsBundle } from "../model/diagnostics_bundle.ts";

const logger = appLogger("DiagnosticsSender");

/** Uploads reports to the maker, in builds that name a place for them. */
export class DiagnosticsSender {
  readonly #platform: Platform;
  readonly #endpoint: string;

  constructor(platform: Platform, endpoint: string) {
    this.#platform = platform;
    this.#endpoint = endpoint;
  }

  get isAvailable(): boolean {
    return this.#endpoint !== "";
  }

  /** Whether the maker has it; never fails. */
  async send({ path }: DiagnosticsBundle): Promise<boolean> {
    const { files, network } = this.#platform;
    try {
      const request = {
        url: this.#endpoint,
        method: "POST",
        headers: [["content-type", "application/octet-stream"]],
        sendTimeout: 60_000,
        receiveTimeout: 60_000,
      } as const;
      const answers = network.request(request, of(await files.read(path)));
      const { status } = await firstValueFrom(answers.pipe(filter((event) => event.kind === "head")));
      if (status >= 200 && status < 300) return true;
      logger.warning(`the report was refused: HTTP ${status}`);
    } catch (error) {
      logger.warning("the report could not be uploaded", error);
    }
    return false;
  }
}

export const diagnosticsSenderProvider = provider(
  (ref) => new DiagnosticsSender(ref.watch(platformProvider), import.meta.env.VITE_REPORT_UPLOAD ?? ""),
);
