import type { JsonObject, JsonValue } from "@bufbuild/protobuf";
import { isPlainObject } from "../../../core/utils/plain_json.ts";
import type { UserOverride } from "./user_override.ts";

/** In Persian, and in English for everyone else. */
interface ByLocale<T> {
  readonly en: T;
  readonly fa: T;
}

/** A subscription that everyone may use. */
export interface FreeProfile {
  /** The names of the regions that it is for; empty for all. */
  readonly region: readonly string[];
  readonly title: ByLocale<string>;
  readonly sublink: string;
  readonly tags: ByLocale<readonly string[]>;
  /** What the user has to accept first, as Markdown. */
  readonly consent: ByLocale<string>;
  /** What it needs of the engine: "warp_over_proxies", "psiphon_over_proxies", "fragment". */
  readonly neededFeatures: readonly string[] | null;
}

/** What it needs, as choices for the profile that is made of it. */
export function choicesFor({ neededFeatures }: FreeProfile, name: string): UserOverride {
  const needs = (feature: string) => neededFeatures?.includes(feature);
  return {
    name,
    isAutoUpdateDisable: false,
    updateInterval: 12,
    extraSecurity: needs("psiphon_over_proxies") ? "psiphon" : needs("warp_over_proxies") ? "warp" : undefined,
    enableFragment: needs("fragment"),
  };
}

/** Reads the published list; throws when anything in it is not as it should be. */
export function readFreeProfiles(json: JsonValue): readonly FreeProfile[] {
  return listOf(readFreeProfile)(objectOf(json).profiles);
}

type Reader<T> = (json: JsonValue | undefined) => T;

const readFreeProfile: Reader<FreeProfile> = (json) => {
  const { region, title, sublink, tags, consent, needed_features = null } = objectOf(json);
  return {
    region: texts(region),
    title: byLocale(text)(title),
    sublink: text(sublink),
    tags: byLocale(texts)(tags),
    consent: byLocale(text)(consent),
    neededFeatures: needed_features === null ? null : texts(needed_features),
  };
};

const byLocale =
  <T>(read: Reader<T>): Reader<ByLocale<T>> =>
  (json) => {
    const { en, fa } = objectOf(json);
    return { en: read(en), fa: read(fa) };
  };

const listOf =
  <T>(read: Reader<T>): Reader<readonly T[]> =>
  (json) => {
    if (!Array.isArray(json)) throw new Error("the free profiles lack a list");
    return json.map(read);
  };

const text: Reader<string> = (json) => {
  if (typeof json !== "string") throw new Error("the free profiles lack a text");
  return json;
};

const texts = listOf(text);

function objectOf(json: JsonValue | undefined): JsonObject {
  if (!isPlainObject(json)) throw new Error("the free profiles lack an object");
  return json;
}
