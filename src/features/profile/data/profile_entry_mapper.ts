/*
 * Translates between rows of the profile table and the profiles that the app works with. Reading
 * goes through `toEntity`; `toReadableEntity` turns its exception into null, and `readRows` does
 * so for each list that a watched query emits. Writing goes through `toUpdateEntry`, which
 * `toInsertEntry` completes for a new row. Unreadable headers or choices cost only themselves,
 * whereas an invalid date costs the whole profile.
 */
import type { JsonValue } from "@bufbuild/protobuf";
import { map, type OperatorFunction } from "rxjs";
import type { NewProfileEntry, ProfileEntry } from "../../../core/db/tables.ts";
import { infraLogger } from "../../../core/logger/logger.ts";
import { isPlainObject } from "../../../core/utils/plain_json.ts";
import { sameValue } from "../../../core/utils/same_value.ts";
import type { ProfileEntity, ProfileHeaders, RemoteProfileEntity } from "../model/profile_entity.ts";
import type { SubscriptionInfo } from "../model/subscription_info.ts";
import { UserOverride } from "../model/user_override.ts";

const logger = infraLogger("ProfileEntryMapper");

/** Throws for a row without a usable date. */
export function toEntity(row: ProfileEntry): ProfileEntity {
  const shared = {
    id: row.id,
    active: row.active,
    name: row.name,
    lastUpdate: readDate(row.lastUpdate),
    populatedHeaders: decodeProfileHeaders(row.populatedHeaders),
    userOverride: decodeUserOverride(row.userOverride),
    pinned: row.pinned,
  };
  if (row.type === "local") return { type: "local", ...shared };
  // The column holds a thousandth of the entity's interval: 3600 is read as 3600000, and
  // `subscriptionColumns` divides it again. Both places must change together.
  return {
    type: "remote",
    ...shared,
    url: row.url ?? "",
    options: row.updateInterval === null ? null : { updateInterval: row.updateInterval * 1000 },
    subInfo: readSubInfo(row),
    webPageUrl: row.webPageUrl,
    supportUrl: row.supportUrl,
  };
}

/** Maps the rows of a watched table, and only those anew that have changed. */
export function readRows(): OperatorFunction<readonly ProfileEntry[], readonly ProfileEntity[]> {
  // Belongs to the returned operator, not to one subscription. Failures are kept as null too, so a
  // damaged row is logged again only once it changes.
  let known = new Map<string, { readonly row: ProfileEntry; readonly profile: ProfileEntity | null }>();
  return map((rows) => {
    const read = rows.map((row) => {
      const before = known.get(row.id);
      // An unchanged row keeps the very same profile object, so later steps can compare by
      // identity.
      return before && sameValue(before.row, row) ? before : { row, profile: toReadableEntity(row) };
    });
    // Built from the present rows alone, which drops deleted ids.
    known = new Map(read.map((entry) => [entry.row.id, entry]));
    return read.flatMap(({ profile }) => profile ?? []);
  });
}

/** None, and a warning, for a row that can't be mapped. */
export function toReadableEntity(row: ProfileEntry): ProfileEntity | null {
  try {
    return toEntity(row);
  } catch (error) {
    logger.warning(`profile [${row.id}] can not be read, left out of the list`, error);
    return null;
  }
}

export function toInsertEntry(profile: ProfileEntity): NewProfileEntry {
  const { id, type, active, pinned } = profile;
  // An update leaves these four columns out, so new content can't undo a change of the active or
  // pinned state made meanwhile.
  return { ...toUpdateEntry(profile), id, type, active, pinned };
}

/** What new content or other choices may change. */
export function toUpdateEntry(profile: ProfileEntity) {
  const { name, lastUpdate, populatedHeaders, userOverride } = profile;
  // Absent headers are stored as the text "null", which `decodeProfileHeaders` reads as null
  // again.
  const columns = {
    name,
    lastUpdate,
    populatedHeaders: JSON.stringify(populatedHeaders),
    userOverride: userOverride && UserOverride.toStr(userOverride),
  };
  return profile.type === "remote" ? { ...columns, ...subscriptionColumns(profile) } : columns;
}

function decodeProfileHeaders(text: string | null): ProfileHeaders | null {
  if (text === null) return null;
  try {
    const headers: JsonValue = JSON.parse(text);
    // Valid JSON of another shape gives null without a warning.
    return isPlainObject(headers) ? headers : null;
  } catch (error) {
    logger.warning("a profile's saved headers can not be read, left out", error);
    return null;
  }
}

export function decodeUserOverride(text: string | null): UserOverride | null {
  try {
    return UserOverride.fromStr(text);
  } catch (error) {
    logger.warning("a profile's saved choices can not be read, left out", error);
    return null;
  }
}

/**
 * Absent values are written as null rather than left undefined, since Kysely skips undefined
 * columns and the old values would stay. A 0 is kept.
 */
function subscriptionColumns({ url, options, subInfo, webPageUrl, supportUrl }: RemoteProfileEntity) {
  return {
    url,
    updateInterval: options && options.updateInterval / 1000,
    upload: subInfo?.upload ?? null,
    download: subInfo?.download ?? null,
    total: subInfo?.total ?? null,
    expire: subInfo?.expire ?? null,
    webPageUrl,
    supportUrl,
  };
}

function readSubInfo({ upload, download, total, expire }: ProfileEntry): SubscriptionInfo | null {
  // All four or nothing: a row with traffic but no expiry has no subscription info. A 0 counts as
  // present.
  if (upload === null || download === null || total === null || expire === null) return null;
  return { upload, download, total, expire: readDate(expire) };
}

/** Dates that are none would break every screen that shows them. */
function readDate(date: Date): Date {
  // An invalid `Date` raises no error by itself; only its time is NaN.
  if (Number.isNaN(date.getTime())) throw new Error("a stored date is out of range");
  return date;
}
