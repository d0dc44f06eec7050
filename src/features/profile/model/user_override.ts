import type { JsonObject, JsonValue } from "@bufbuild/protobuf";
import { isPlainObject } from "../../../core/utils/plain_json.ts";
import { sameValue } from "../../../core/utils/same_value.ts";

const userAdminPreferences = ["unset", "preferAdmin", "preferNoAdmin"] as const;
type UserAdminPreference = (typeof userAdminPreferences)[number];

/** The user's choices for one profile; what is left out was never chosen. */
export interface UserOverride {
  /** Wins over every other name of the profile. */
  readonly name?: string | undefined;
  readonly isAutoUpdateDisable?: boolean | undefined;
  /** Hours. */
  readonly updateInterval?: number | undefined;
  /** The engine of the extra hop: "psiphon", "warp" or "warp_auto". */
  readonly extraSecurity?: string | undefined;
  readonly enableFragment?: boolean | undefined;
  readonly keepTop?: number | undefined;
  /** On when left out. */
  readonly keepTopQuick?: boolean | undefined;
  readonly keepTopFirstFound?: boolean | undefined;
  readonly keepTopCountries?: readonly string[] | undefined;
  readonly keepTopProtocols?: readonly string[] | undefined;
  readonly keepTopTransports?: readonly string[] | undefined;
  readonly keepTopPinned?: readonly string[] | undefined;
  readonly keepTags?: readonly string[] | undefined;
  readonly adminPreference?: UserAdminPreference | undefined;
}

const version = 3;

/** How each choice is read back, in the order in which they are stored. */
const readers: { readonly [K in keyof UserOverride]-?: (stored: JsonValue) => UserOverride[K] } = {
  name: readText,
  isAutoUpdateDisable: readFlag,
  updateInterval: readWhole,
  extraSecurity: readText,
  enableFragment: readFlag,
  keepTop: readWhole,
  keepTopQuick: readFlag,
  keepTopFirstFound: readFlag,
  keepTopCountries: readTexts,
  keepTopProtocols: readTexts,
  keepTopTransports: readTexts,
  keepTopPinned: readTexts,
  keepTags: readTexts,
  adminPreference: (stored) => userAdminPreferences.find((name) => name === stored) ?? "unset",
};
const names = Object.keys(readers) as (keyof UserOverride)[];

export const UserOverride = {
  /** The JSON text that is stored. */
  toStr(override: UserOverride): string {
    const stored: UserOverride = {
      ...override,
      isAutoUpdateDisable: override.isAutoUpdateDisable ?? false,
      adminPreference: override.adminPreference ?? "unset",
    };
    return JSON.stringify({ version, ...Object.fromEntries(names.map((name) => [name, stored[name] ?? null])) });
  },

  /** Throws for a text that was not made by `toStr`. */
  fromStr(text: string | null): UserOverride | null {
    if (text === null) return null;
    const json: JsonValue = JSON.parse(text);
    if (!isPlainObject(json)) throw new Error("the choices are no object");
    const stored = migrate(json);
    const chosen = names.filter((name) => (stored[name] ?? null) !== null);
    return Object.fromEntries(chosen.map((name) => [name, readers[name](stored[name] as JsonValue)]));
  },

  /** The new choices over the stored ones: what they leave out stays, and so does what was chosen `since` they were made. */
  merge(stored: UserOverride | null, changes: UserOverride, since = stored): UserOverride {
    const isWanted = (name: keyof UserOverride) =>
      changes[name] !== undefined && sameValue(stored?.[name], since?.[name]);
    return { ...stored, ...Object.fromEntries(names.filter(isWanted).map((name) => [name, changes[name]])) };
  },
};

/** Up to version 1 each engine of the extra hop had a switch of its own. */
function migrate(stored: JsonObject): JsonObject {
  if (readWhole(stored.version ?? 1) >= 2) return stored;
  if (stored.enablePsiphon === true) return { ...stored, extraSecurity: "psiphon" };
  return stored.enableWarp === true ? { ...stored, extraSecurity: "warp" } : stored;
}

function readText(stored: JsonValue): string {
  if (typeof stored === "string") return stored;
  throw new Error("not a text");
}

function readFlag(stored: JsonValue): boolean {
  if (typeof stored === "boolean") return stored;
  throw new Error("not a truth value");
}

function readWhole(stored: JsonValue): number {
  if (typeof stored === "number") return Math.trunc(stored);
  throw new Error("not a number");
}

function readTexts(stored: JsonValue): readonly string[] {
  if (Array.isArray(stored)) return stored.map(readText);
  throw new Error("not a list");
}
