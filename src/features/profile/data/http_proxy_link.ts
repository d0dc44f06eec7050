import { parseUrl } from "../../../core/utils/addresses/parse_url.ts";
import type { Result } from "../../../core/utils/result.ts";
import type { DownloadProblem } from "../model/download_problem.ts";
import { ProfileDownloadFailure, type ProfileFailure, ProfileInvalidConfigFailure } from "../model/profile_failure.ts";

type Adding<T> = () => Promise<Result<T, ProfileFailure>>;

/** "http://host:8080" may be an HTTP proxy: it is tried as one when no subscription could be downloaded there. */
export async function orAsProxy<T>(link: string, add: Adding<T>, addAsProxy: Adding<T>) {
  const added = await add();
  if (added.ok || !couldNotDownload(added.failure) || !mayBeProxy(link)) return added;
  const proxy = await addAsProxy();
  return proxy.ok ? proxy : added;
}

/** A proxy's address names its port, and has neither path nor query. `URL` would hide a port that is the scheme's own. */
function mayBeProxy(link: string): boolean {
  const text = link.trim();
  return /^https?:\/\/[^/?#]+:\d+\/?(?:#.*)?$/i.test(text) && parseUrl(text) !== null;
}

/** What a proxy may answer to a request that isn't meant for one. */
const problemsOfProxies: readonly DownloadProblem[] = [
  "badStatus",
  "refused",
  "reset",
  "tls",
  "certificate",
  "timeout",
  "unknown",
];

function couldNotDownload(failure: ProfileFailure): boolean {
  if (failure instanceof ProfileInvalidConfigFailure) return failure.received?.kind === "empty";
  return failure instanceof ProfileDownloadFailure && problemsOfProxies.includes(failure.problem);
}
