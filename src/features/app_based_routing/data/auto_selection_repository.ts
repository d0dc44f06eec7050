/*
 * Downloads the list of packages for a mode and region and turns each outcome into an
 * `AutoSelection`, so callers branch on `result` instead of catching. `AppBasedRouting` stores the
 * packages on "success", drops what it had stored on "notFound", and keeps it for the other
 * results. Which result a case gets therefore decides whether the user's automatic selection
 * survives.
 */
import { fetchFromGithub, GithubUnreachable } from "../../../core/http_client/fetch_from_github.ts";
import type { Region } from "../../../core/localization/region.ts";
import { appLogger } from "../../../core/logger/logger.ts";
import type { AppProxyMode } from "../../../core/model/app_proxy_mode.ts";
import { webAddresses } from "../../../core/model/web_addresses.ts";
import { provider } from "../../../core/state/provider.ts";
import type { Ref } from "../../../core/state/ref.ts";
import type { AutoSelection } from "../model/auto_selection.ts";

const logger = appLogger("AutoSelectionRepository");

/**
 * Include in region "ir" asks for `proxy_ir`, exclude for `direct_ir`.
 */
const fileNames = { include: "proxy", exclude: "direct" } as const;

/** Downloads the makers' lists of apps that need the VPN, or work only without it. */
export class AutoSelectionRepository {
  readonly #ref: Ref;

  constructor(ref: Ref) {
    this.#ref = ref;
  }

  /** Never fails: each outcome is a result. */
  async getByAppProxyMode(mode: AppProxyMode, region: Region): Promise<AutoSelection> {
    try {
      const url = `${webAddresses.appLists}/${fileNames[mode]}_${region}`;
      const { statusCode, body } = await fetchFromGithub(this.#ref, url);
      if (statusCode === 404) {
        logger.error(`Auto selection region not found. region : ${region}`);
        return { result: "notFound" };
      }
      if (statusCode !== 200) {
        logger.error(`Auto selection failed. status code : ${statusCode}`);
        return { result: "failure" };
      }
      // The body "org.bank.*\r\norg.mail\n\n" gives two entries: trimming takes off the carriage
      // return, and blank lines fall out.
      const packages = parseList(new TextDecoder().decode(body));
      // A list without entries counts as none at all, so the caller clears the stored selection
      // just as for a 404.
      return packages.size > 0 ? { result: "success", packages } : { result: "notFound" };
    } catch (error) {
      if (error instanceof GithubUnreachable) {
        logger.warning(`Failed to fetch auto selection: ${error}`);
        return { result: "unreachable" };
      }
      logger.error("Failed to fetch auto selection with unexpected error", error);
      return { result: "failure" };
    }
  }
}

/** One package or pattern on each line. */
const parseList = (text: string): ReadonlySet<string> =>
  new Set(
    text
      .split("\n")
      .map((line) => line.trim())
      .filter(Boolean),
  );

export const autoSelectionRepoProvider = provider((ref) => new AutoSelectionRepository(ref), { disposeDelay: 0 });
