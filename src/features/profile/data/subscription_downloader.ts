import { elementAt, firstValueFrom, fromEvent, interval, NEVER, type Observable, race, switchMap, timer } from "rxjs";
import { infraLogger } from "../../../core/logger/logger.ts";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { provider } from "../../../core/state/provider.ts";
import { decodeTextBytes } from "../../../core/utils/text/decode_text.ts";
import { FetchUrlError, type FetchUrlResponse } from "../../../korvanecore/generated/kcore/fetch_pb.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";
import { DownloadProblem } from "../model/download_problem.ts";
import {
  asProfileFailure,
  ProfileCancelByUserFailure,
  ProfileDownloadFailure,
  type ProfileFailure,
} from "../model/profile_failure.ts";
import { hasWebAddress } from "./subscription_content.ts";
import { headersFor, hostOf, subscriptionIdentityProvider } from "./subscription_identity.ts";

export interface DownloadOptions {
  readonly cancel?: AbortSignal | undefined;
  /** Called before another try with the failure of the last, the number of the next, and how many there may be. */
  readonly onRetry?: ((failure: ProfileDownloadFailure, next: number, of: number) => void) | undefined;
}

interface ExpandedContent {
  readonly content: Uint8Array;
  /** Why the first of the dropped links could not be downloaded. */
  readonly linkFailure?: ProfileFailure | undefined;
}

type Fetch = (url: string, cancel: AbortSignal) => Promise<FetchUrlResponse>;

const tries = 2;
const linksAtOnce = 4;
// A subscription may link to any number of others; beyond these limits its download fails.
const mostExpansionSeconds = 300;
const largestExpansion = 2 ** 25;
const never = new AbortController().signal;
const logger = infraLogger("ProfileParser");

/** Downloads subscriptions through the core; it throws a `ProfileFailure` when it can't. */
export class SubscriptionDownloader {
  readonly #fetch: Fetch;
  /** Ticks for each second in which the core can download: it is closed while the app is put aside. */
  readonly #workingSeconds: Observable<unknown>;

  constructor(fetch: Fetch, isCoreOpen: Observable<boolean>) {
    this.#fetch = fetch;
    this.#workingSeconds = isCoreOpen.pipe(switchMap((isOpen) => (isOpen ? interval(1000) : NEVER)));
  }

  /** Tries again when that may help. */
  async download(url: string, { cancel = never, onRetry }: DownloadOptions = {}): Promise<FetchUrlResponse> {
    for (let next = 2; ; next++) {
      try {
        return await this.#downloadOnce(url.trim(), cancel);
      } catch (error) {
        const mayPass = error instanceof ProfileDownloadFailure && DownloadProblem.traits(error.problem).mayPass;
        if (!mayPass || next > tries) throw error;
        onRetry?.(error, next, tries);
      }
      await firstValueFrom(race(timer(1000), fromEvent(cancel, "abort")));
      throwIfCancelled(cancel, "profile content");
    }
  }

  /** Puts what further subscriptions hold in the place of the lines that link to them; nothing where that fails. */
  async expandLinks(content: Uint8Array, cancel = never): Promise<ExpandedContent> {
    const text = hasWebAddress(content) ? decodeTextBytes(content).trimStart() : "";
    const links = text.match(subscriptionLinks);
    if (!links) return { content };
    const limit = new AbortController();
    const fail = (problem: DownloadProblem) =>
      limit.abort(new ProfileDownloadFailure(problem, undefined, "the inner subscription links reached their limit"));
    const deadline = this.#workingSeconds.pipe(elementAt(mostExpansionSeconds - 1)).subscribe(() => fail("timeout"));
    const signal = AbortSignal.any([cancel, limit.signal]);
    const contents: string[] = [];
    let linkFailure: ProfileFailure | undefined;
    let size = 0;
    const waiting = links.entries();
    const work = async () => {
      for (const [i, link] of waiting) {
        if (signal.aborted) break;
        const content = await this.#contentOf(link.trimEnd(), signal).catch((error) => {
          linkFailure ??= asProfileFailure(error);
          return "";
        });
        size += content.length;
        contents[i] = content;
        if (size > largestExpansion) fail("tooLarge");
      }
    };
    await Promise.all(Array.from({ length: linksAtOnce }, work));
    deadline.unsubscribe();
    throwIfCancelled(cancel, "an inner subscription link");
    limit.signal.throwIfAborted(); // a part of the proxies must not replace the whole
    let next = 0;
    const expanded = text.replace(subscriptionLinks, () => contents[next++] ?? "");
    return { content: new TextEncoder().encode(expanded), linkFailure };
  }

  async #downloadOnce(url: string, cancel: AbortSignal): Promise<FetchUrlResponse> {
    const response = await this.#fetch(url, cancel).catch((error) => {
      throwIfCancelled(cancel, "profile content");
      logger.warning(`core download of the profile failed: ${error}`);
      throw new ProfileDownloadFailure("unknown", undefined, "core: unavailable");
    });
    throwIfCancelled(cancel, "profile content");
    const problem = DownloadProblem.ofCore(response);
    if (problem) {
      const status = response.error === FetchUrlError.NONE ? response.statusCode : undefined;
      const detail = `core: ${status === undefined ? response.errorDetail : `HTTP ${status}`}`;
      logger.warning(`profile download failed: ${problem}; ${detail}`);
      throw new ProfileDownloadFailure(problem, status, detail);
    }
    if (response.via && response.via !== "direct") logger.info(`profile downloaded ${response.via}`);
    return response;
  }

  async #contentOf(link: string, cancel: AbortSignal): Promise<string> {
    try {
      return decodeTextBytes((await this.#downloadOnce(link, cancel)).body).trim();
    } catch (error) {
      if (!cancel.aborted) {
        logger.warning(`dropped an inner subscription link that failed to download: ${hostOf(link)}`);
      }
      throw error;
    }
  }
}

/** Web addresses with a path; without one, a line is an HTTP proxy. */
const subscriptionLinks = /^https?:\/\/[^/?#\s]+\/[^?#\s].*$/gm;

function throwIfCancelled(cancel: AbortSignal, what: string) {
  if (cancel.aborted) throw new ProfileCancelByUserFailure(`HTTP request for getting ${what} canceled by user.`);
}

export const subscriptionDownloaderProvider = provider((ref) => {
  const core = ref.watch(korvaneCoreServiceProvider);
  const { device } = ref.watch(platformProvider);
  const fetch: Fetch = async (url, cancel) => {
    const identity = ref.read(subscriptionIdentityProvider);
    const headers = await headersFor(identity, url);
    const response = await core.fetchUrl(url, 30_000, identity.userAgent, { headers, cancel });
    // Without any network, the system may only say that it can't find the server.
    const isOffline = response.error === FetchUrlError.DNS && (await device.networkInterfaces()).length === 0;
    return isOffline ? { ...response, error: FetchUrlError.UNREACHABLE } : response;
  };
  return new SubscriptionDownloader(fetch, core.watchFrontOpen());
});
