import type { JsonObject, JsonValue } from "@bufbuild/protobuf";
import { isJsonObject, tryParseJson } from "../../../core/utils/plain_json.ts";
import type { Credentials } from "./link_credentials.ts";

/** Only a configuration that has this text has OpenVPN endpoints. */
export const ovpnType = "openvpn-client";

/** Whether a stored configuration has an OpenVPN endpoint. */
export function hasOvpnEndpoint(config: string): boolean {
  return endpointsOf(parse(config)).length > 0;
}

export function ovpnUsername(config: string, tag: string): string | null {
  return filled(tagged(endpointsOf(parse(config)), tag)[0]?.username);
}

/** Throws when there is no such endpoint. */
export function ovpnJsonWithCredentials(config: string, tag: string, { username, password }: Credentials): string {
  return editTagged(config, tag, (endpoint) => ({ ...endpoint, username, password }));
}

/** Accepts the certificate with this fingerprint and no other; throws when there is no such endpoint. */
export function ovpnJsonTrusting(config: string, tag: string, fingerprint: string): string {
  return editTagged(config, tag, (endpoint) => ({ ...endpoint, tls: trust(endpoint.tls, [fingerprint]) }));
}

/** The next configuration with what the user had entered and accepted in the previous one. */
export function carryOvpnUserEdits(previous: string, next: string): string {
  const config = parse(next);
  const endpoints = endpointsOf(config);
  const find = finderIn(endpointsOf(parse(previous)), endpoints);
  const edits = endpoints.flatMap((endpoint): Edit[] => {
    const before = find(endpoint);
    const carried = before && { ...carriedCredentials(before, endpoint), ...carriedTrust(before, endpoint) };
    return carried && Object.keys(carried).length > 0 ? [[endpoint, { ...endpoint, ...carried }]] : [];
  });
  return edits.length > 0 ? format(config, edits) : next;
}

type Edit = readonly [before: JsonValue, after: JsonObject];

/** An empty object for what has no endpoints. */
function parse(config: string): JsonObject {
  const json = tryParseJson(config);
  return isJsonObject(json) ? json : {};
}

const endpointsOf = ({ endpoints }: JsonObject): readonly JsonObject[] =>
  Array.isArray(endpoints) ? endpoints.filter(isJsonObject).filter((endpoint) => endpoint.type === ovpnType) : [];

/** An only endpoint is meant by every tag. */
function tagged(endpoints: readonly JsonObject[], tag: string): readonly JsonObject[] {
  const found = endpoints.filter((endpoint) => endpoint.tag === tag);
  return found.length === 0 && endpoints.length === 1 ? endpoints : found;
}

function editTagged(text: string, tag: string, change: (endpoint: JsonObject) => JsonObject): string {
  const config = parse(text);
  const edits = tagged(endpointsOf(config), tag).map((endpoint): Edit => [endpoint, change(endpoint)]);
  if (edits.length === 0) throw new Error(`no OpenVPN endpoint [${tag}] in the profile to save the change in`);
  return format(config, edits);
}

function format(config: JsonObject, edits: readonly Edit[]): string {
  const edited = new Map(edits);
  const endpoints = (config.endpoints as JsonValue[]).map((endpoint) => edited.get(endpoint) ?? endpoint);
  return JSON.stringify({ ...config, endpoints }, null, 2);
}

const filled = (value: JsonValue | undefined) => (typeof value === "string" && value !== "" ? value : null);

function trust(tls: JsonValue | undefined, fingerprints: JsonValue[]): JsonObject {
  const { certificate, certificate_path, ...rest } = isJsonObject(tls) ? tls : {};
  return { ...rest, peer_fingerprint: fingerprints };
}

function carriedCredentials(before: JsonObject, endpoint: JsonObject): JsonObject {
  const username = filled(before.username);
  return username && !filled(endpoint.username) ? { username, password: before.password ?? "" } : {};
}

/** Fingerprints beside a certificate are the provider's own; alone, they are what the user accepted. */
function carriedTrust({ tls: before }: JsonObject, { tls }: JsonObject): JsonObject {
  if (!isJsonObject(before) || "certificate" in before || !isJsonObject(tls) || "peer_fingerprint" in tls) return {};
  const fingerprints = [before.peer_fingerprint ?? []].flat().filter((fingerprint) => fingerprint !== "");
  return fingerprints.length > 0 ? { tls: trust(tls, fingerprints) } : {};
}

/** Finds the endpoint that one was before: by its server, or by its tag unless that server has another tag now. */
function finderIn(previous: readonly JsonObject[], next: readonly JsonObject[]) {
  const known = previous.map((endpoint) => ({ endpoint, server: serverOf(endpoint) }));
  const servers = new Set(next.map(serverOf));
  return (endpoint: JsonObject): JsonObject | undefined => {
    const server = serverOf(endpoint);
    const sameTag = known.find((other) => other.endpoint.tag === endpoint.tag);
    if (sameTag?.server === server) return sameTag.endpoint;
    const sameServer = known.filter((other) => other.server === server);
    if (sameServer.length === 1) return sameServer[0]?.endpoint;
    return sameTag && !servers.has(sameTag.server) ? sameTag.endpoint : undefined;
  };
}

const serverOf = ({ server, server_port, servers, network }: JsonObject) =>
  JSON.stringify([server, server_port, servers, network]);
