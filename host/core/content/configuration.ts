import type { JsonObject } from "@bufbuild/protobuf";
import { isPlainDirect } from "../../../src/features/profile/model/plain_direct.ts";

/** An outbound or endpoint; what its keys mean depends on its type. */
export type Entry = Record<string, unknown>;

export function isObject(value: unknown): value is Record<string, unknown> {
  return typeof value === "object" && value !== null && !Array.isArray(value);
}

/** The object entries under "outbounds" or "endpoints". */
export function entriesOf(configuration: Record<string, unknown>, list: "outbounds" | "endpoints"): Entry[] {
  const entries = configuration[list];
  return Array.isArray(entries) ? entries.filter(isObject) : [];
}

export function parseObject(text: string) {
  try {
    const value: unknown = JSON.parse(text);
    return isObject(value) ? value : undefined;
  } catch {
    return undefined;
  }
}

/** Groups choose only among the entries that protect something. */
export const protects = (entry: Entry) => !isPlainDirect(entry as JsonObject);

const direct = ["direct", "bypass", "direct-fragment"].map((tag) => ({ type: "direct", tag }));
const block = { type: "block", tag: "block" };

/** What the engine runs: the stored proxies, the groups to choose them by, and the ways around them. */
export function fullConfiguration(stored: Record<string, unknown>) {
  const own = new Set(["select", "lowest", "balance", "block", ...direct.map(({ tag }) => tag)]);
  const outbounds = entriesOf(stored, "outbounds").filter(({ tag }) => !own.has(String(tag)));
  const tags = [...outbounds, ...entriesOf(stored, "endpoints")].filter(protects).map(({ tag }) => tag);
  return {
    ...stored,
    outbounds: [
      { type: "selector", tag: "select", outbounds: ["lowest", "balance", ...tags], default: "lowest" },
      { type: "urltest", tag: "lowest", outbounds: tags },
      { type: "urltest", tag: "balance", outbounds: tags },
      ...outbounds,
      ...direct,
      block,
    ],
  };
}
