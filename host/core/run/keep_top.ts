import { answers, type RunProxy } from "./outbounds.ts";

type Settings = Readonly<Record<string, unknown>>;

const texts = (value: unknown): readonly string[] => (Array.isArray(value) ? value.map(String) : []);

/** The proxies that exist in a run: those picked by hand, or all. */
export function loadedProxies<T extends { readonly tag: string }>(proxies: readonly T[], settings: Settings) {
  const tags = texts(settings["keep-tags"]);
  return tags.length > 0 ? proxies.filter(({ tag }) => tags.includes(tag)) : proxies;
}

/** Whether some proxies will rest once all have been tested. */
export function keepsTop(settings: Settings) {
  const count = settings["keep-top"] ?? -1;
  const kinds = ["keep-top-countries", "keep-top-protocols", "keep-top-transports"];
  return count !== -1 || kinds.some((kind) => texts(settings[kind]).length > 0);
}

/** Whether the test may end early: so many answer that the fastest of them will do. */
export function foundEnough(proxies: readonly RunProxy[], settings: Settings) {
  const count = Number(settings["keep-top"] ?? -1);
  if (settings["keep-top-first-found"] !== true || count < 1) return false;
  return proxies.filter(({ info }) => answers(info)).length >= Math.max(2 * count, Math.min(4 * count, 20));
}

/** The proxies that stay awake, given that the test is over. */
export function awakeProxies(proxies: readonly RunProxy[], settings: Settings): ReadonlySet<RunProxy> {
  const count = Number(settings["keep-top"] ?? -1);
  const pinned = texts(settings["keep-top-pinned"]);
  const allowed = (kind: string, value: string) => {
    const chosen = texts(settings[kind]).map((text) => text.toLowerCase());
    return chosen.length === 0 || chosen.includes(value.toLowerCase());
  };
  const suitable = proxies.filter(
    ({ profile, facts }) =>
      allowed("keep-top-countries", facts.exit.countryCode ?? "") &&
      allowed("keep-top-protocols", profile.protocol) &&
      allowed("keep-top-transports", profile.transport),
  );
  // A choice that nothing fits, or in which nothing answers, must not put every proxy to sleep.
  const candidates = suitable.length > 0 ? suitable : proxies;
  const delayOf = ({ info }: RunProxy) => info.urlTestDelay || Number.MAX_VALUE; // untested ones come last
  const ranked = candidates.toSorted((a, b) => delayOf(a) - delayOf(b));
  const working = ranked.filter(({ info }) => answers(info));
  const fastest = count > 0 ? ranked.slice(0, count) : ranked;
  return new Set([
    ...(count === -2 && working.length > 0 ? working : fastest),
    ...proxies.filter(({ profile }) => pinned.includes(profile.tag)),
  ]);
}
