import { answers, type RunProxy } from "./outbounds.ts";

export type Settings = Readonly<Record<string, unknown>>;

const texts = (value: unknown): readonly string[] => (Array.isArray(value) ? value.map(String) : []);

/** The proxies that exist in a run: those picked by hand, or all. */
export function loadedProxies<T extends { readonly tag: string }>(proxies: readonly T[], settings: Settings) {
  const tags = texts(settings["keep-tags"]);
  return tags.length > 0 ? proxies.filter(({ tag }) => tags.includes(tag)) : proxies;
}

/** Whether some proxies will rest once all have been tested; those that were picked by hand never do. */
export function keepsTop(settings: Settings) {
  if (texts(settings["keep-tags"]).length > 0) return false;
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

/** The proxies of the chosen protocols and transports: the others aren't even tested. */
export function candidates(proxies: readonly RunProxy[], settings: Settings) {
  if (!keepsTop(settings)) return proxies;
  return narrowed(
    proxies,
    ({ profile }) =>
      isChosen(settings["keep-top-protocols"], profile.protocol) &&
      isChosen(settings["keep-top-transports"], profile.transport),
  );
}

/** The proxies that stay awake, given that the test is over. */
export function awakeProxies(proxies: readonly RunProxy[], settings: Settings): ReadonlySet<RunProxy> {
  if (!keepsTop(settings)) return new Set(proxies);
  const count = Number(settings["keep-top"] ?? -1);
  const pinned = texts(settings["keep-top-pinned"]);
  const suitable = narrowed(candidates(proxies, settings), ({ facts }) =>
    isChosen(settings["keep-top-countries"], facts.exit.countryCode ?? ""),
  );
  const delayOf = ({ info }: RunProxy) => info.urlTestDelay || Number.MAX_VALUE; // untested ones come last
  const ranked = suitable.toSorted((a, b) => delayOf(a) - delayOf(b));
  const working = ranked.filter(({ info }) => answers(info));
  const best = count !== -1 && working.length > 0 ? working : ranked;
  return new Set([
    ...(count > 0 ? best.slice(0, count) : best),
    ...proxies.filter(({ profile }) => pinned.includes(profile.tag)),
  ]);
}

function isChosen(choice: unknown, value: string) {
  const chosen = texts(choice).map((text) => text.toLowerCase());
  return chosen.length === 0 || chosen.includes(value.toLowerCase());
}

/** A choice that nothing fits must not put every proxy to sleep. */
function narrowed(proxies: readonly RunProxy[], isSuitable: (proxy: RunProxy) => boolean) {
  const suitable = proxies.filter(isSuitable);
  return suitable.length > 0 ? suitable : proxies;
}
