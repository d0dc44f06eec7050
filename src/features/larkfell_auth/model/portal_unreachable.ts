import type { Translations } from "../../../core/localization/translations.ts";
import { ExpectedFailure, type PresentedError } from "../../../core/model/failure.ts";
import type { NetworkErrorCode } from "../../../core/platform/network.ts";
import { PlatformError } from "../../../core/platform/platform_error.ts";
import { DownloadProblem } from "../../profile/model/download_problem.ts";

const problems: Partial<Record<string, DownloadProblem>> = {
  timeout: "timeout",
  dns: "dns",
  refused: "refused",
  reset: "reset",
  unreachable: "noInternet",
  certificate: "certificate",
  tls: "tls",
} satisfies Partial<Record<NetworkErrorCode, DownloadProblem>>;

/** The portal didn't answer, for reasons that keep subscriptions from being downloaded as well. */
export class PortalUnreachable extends ExpectedFailure {
  readonly name = "PortalUnreachable";
  readonly problem: DownloadProblem;

  constructor(error: unknown) {
    super();
    this.problem = (error instanceof PlatformError && problems[error.code]) || "unknown";
  }

  present(t: Translations): PresentedError {
    if (this.problem === "unknown") return { type: t.errors.connection.unexpected };
    const { title, why } = DownloadProblem.text(t, this.problem);
    return { type: title, message: why };
  }
}
