/*
 * Cuts one proxy out of a configuration, along with the chain of detours that it connects through,
 * and gives both as JSON text. The stored configuration is searched first, by base tag and, where
 * several entries share it, by port and then host. Only when that does not leave exactly one entry
 * does the engine's configuration decide, by the full tag. The detours are then followed within
 * the configuration that the entry came from.
 */
import type { JsonObject, JsonValue } from "@bufbuild/protobuf";
import { isPlainObject, tryParsePlainJson } from "../../../core/utils/plain_json.ts";
import type { OutboundInfo } from "../../../korvanecore/generated/kcore/outbounds_pb.ts";
import { baseTag, isHiddenTag } from "../../../singbox/model/outbound_tags.ts";

interface Sources {
  /** The profile's configuration as it is stored. */
  readonly raw?: string;
  /** The engine's whole configuration for the profile. */
  readonly generated?: string;
}

/** One proxy, and those that it connects through, as a configuration of its own; none when it can't be told apart. */
export function singleProxyConfig(
  { tag, host, port }: Pick<OutboundInfo, "tag" | "host" | "port">,
  { raw, generated }: Sources,
): string | undefined {
  // A port of 0 and an entry without a port rule nothing out; only two known ports that differ do.
  const hasPort = (entry: JsonObject) => !port || entry.server_port === undefined || entry.server_port === port;
  const hasHost = (entry: JsonObject) => !host || entry.server === undefined || entry.server === host;

  const stored = decode(raw);
  let candidates = entriesOf(stored).filter((entry) => baseTag(tagOf(entry)) === baseTag(tag));
  if (candidates.length > 1) candidates = candidates.filter(hasPort);
  if (candidates.length > 1) candidates = candidates.filter(hasHost);
  if (candidates.length === 1) return extract(candidates[0] as JsonObject, stored);

  const full = decode(generated);
  const entry = entriesOf(full).find((other) => tagOf(other) === tag);
  return entry && hasPort(entry) ? extract(entry, full) : undefined;
}

function decode(text = ""): JsonObject {
  const config = tryParsePlainJson(text);
  return isPlainObject(config) ? config : {};
}

const listOf = (value: JsonValue | undefined) => (Array.isArray(value) ? value.filter(isPlainObject) : []);
const entriesOf = ({ outbounds, endpoints }: JsonObject) => [...listOf(outbounds), ...listOf(endpoints)];
const tagOf = ({ tag }: JsonObject) => String(tag);

function extract(first: JsonObject, config: JsonObject): string {
  const byTag = new Map(entriesOf(config).map((entry) => [tagOf(entry), entry]));
  const endpointTags = new Set(listOf(config.endpoints).map(tagOf));
  const chain = new Map<string, JsonObject>();
  for (let next: JsonObject | undefined = first; next; ) {
    // The detour is set aside here and put back only when it is followed, so that no entry points
    // to a tag that the result lacks.
    const { domain_resolver: _, detour, ...entry }: JsonObject = next;
    // A detour that closes a loop could never connect.
    const isLoop: boolean = detour === tagOf(next) || chain.has(String(detour));
    const through: JsonObject | undefined =
      typeof detour === "string" && !isHiddenTag(detour) && !isLoop ? byTag.get(detour) : undefined;
    chain.set(tagOf(next), through ? { ...entry, detour: detour as string } : entry);
    next = through;
  }
  // Pairs each entry with its tag as the configuration has it, because the first is renamed
  // ("Berlin § 2" becomes "Berlin") and the lookup in endpointTags needs the old one. The others
  // keep their tags, as detours refer to them.
  const own = [...chain].map(
    ([tag, entry], index) => [tag, index === 0 ? { ...entry, tag: baseTag(tag) } : entry] as const,
  );
  const outbounds = own.filter(([tag]) => !endpointTags.has(tag)).map(([, entry]) => entry);
  const endpoints = own.filter(([tag]) => endpointTags.has(tag)).map(([, entry]) => entry);
  return JSON.stringify(
    { ...(outbounds.length > 0 && { outbounds }), ...(endpoints.length > 0 && { endpoints }) },
    null,
    2,
  );
}
