import { decodePercent } from "../utils/text/decode_text.ts";
import type { AppRoute } from "./route_table.ts";

export type Parameters = Readonly<Record<string, string | undefined>>;

export interface Place {
  readonly route: AppRoute;
  /** The page's path, with the query if its route takes one. */
  readonly location: string;
  readonly parameters: Parameters;
}

/** Returns the page stack for a location, lowest page first. It is empty when no route matches. */
export function placesAt(routes: readonly AppRoute[], location: string): readonly Place[] {
  const [path = "", query] = splitLocation(location);
  const segments = path.split("/");
  const places = segments.map((_, index) => findPlace(routes, segments.slice(0, index + 1), query));
  return places.at(-1) ? places.filter((place) => place !== undefined) : [];
}

/** Builds a location by filling the parameters into a route's path. */
export function locationOf({ path }: AppRoute, parameters: Parameters): string {
  const [place = "", name] = path.split("?");
  const filled = place.replace(/:(\w+)/g, (_, key) => encodeURIComponent(parameters[key] ?? ""));
  const value = name && parameters[name];
  return value ? `${filled}?${name}=${encodeInQuery(value)}` : filled;
}

/** Escapes only the characters that would end or change a query value, so that a plain link stays readable. */
export const encodeInQuery = (value: string) => value.replace(/[%&#+\s]/g, encodeURIComponent);

export function splitLocation(location: string): readonly [path: string, query: URLSearchParams] {
  const [, path = "", query] = /^([^?#]*)\??([^#]*)/.exec(location) ?? [];
  return [path, new URLSearchParams(query)];
}

function findPlace(routes: readonly AppRoute[], segments: readonly string[], query: URLSearchParams) {
  for (const route of routes) {
    const [pattern = "", name] = route.path.split("?");
    const own = matchSegments(pattern.split("/"), segments);
    if (!own) continue;
    const parameters = name ? { ...own, [name]: query.get(name) ?? undefined } : own;
    return { route, parameters, location: locationOf(route, parameters) };
  }
  return undefined;
}

function matchSegments(pattern: readonly string[], segments: readonly string[]): Parameters | null {
  if (pattern.length !== segments.length) return null;
  const parameters: Record<string, string> = {};
  for (const [index, segment] of segments.entries()) {
    const expected = pattern[index] as string;
    if (!expected.startsWith(":")) {
      if (expected !== segment) return null;
      continue;
    }
    const value = decodePercent(segment);
    if (!value) return null;
    parameters[expected.slice(1)] = value;
  }
  return parameters;
}
