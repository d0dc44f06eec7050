import { parseIso } from "../../../core/utils/format/local_iso.ts";
import type { CrashReport } from "../data/crash_records.ts";

const day = 86_400_000;

interface Seen {
  /** The key of the crash that the user was last asked about, and its time in ISO 8601; empty for none. */
  readonly key: string;
  readonly at: string;
  /** When this version first ran, if that is now; what an older one left behind can't be mended any more. */
  readonly versionSince: number;
}

/** The newest crash, unless it is old or the user was asked about it before. */
export function crashToOffer(reports: readonly CrashReport[], seen: Seen): CrashReport | undefined {
  const now = Date.now();
  const seenAt = timeOf(seen.at) ?? 0;
  const since = Math.max(seen.versionSince, seenAt <= now ? seenAt : 0); // the clock may have been wrong
  const newest = reports
    .filter(
      (report) => report.isCrash && !isOld(report) && (timeOf(report.crashedAt) ?? Number.POSITIVE_INFINITY) > since,
    )
    .reduce<CrashReport | undefined>(
      (last, next) => (last && last.crashedAt > next.crashedAt ? last : next),
      undefined,
    );
  return newest && seenKeyOf(newest) !== seen.key ? newest : undefined;
}

/** Not so when its time is unknown. */
export const isOld = ({ crashedAt }: CrashReport) => Date.now() - (timeOf(crashedAt) ?? Date.now()) > day;

/** Some sources call all of their crashes by one name. */
export const seenKeyOf = ({ name, source, crashedAt }: CrashReport) =>
  name === source ? `${name}@${crashedAt}` : name;

const timeOf = (text: string) => parseIso(text)?.getTime();
