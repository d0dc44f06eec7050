import { setAt } from "../../../core/json/edit_json.ts";
import { isJsonList, isJsonObject, type Json, type JsonList, type JsonObject } from "../../../core/json/json.ts";
import { parseJsonObject } from "../../../core/json/parse_json.ts";
import { writeJson } from "../../../core/json/write_json.ts";
import { entriesIn, itemsIn, tagOf, textIn } from "../config_editor/config_entries.ts";
import type { Credentials } from "./link_credentials.ts";

/** Only a configuration that has this text has OpenVPN endpoints. */
export const ovpnType = "openvpn-client";

/** Whether a stored configuration has an OpenVPN endpoint. */
export function hasOvpnEndpoint(config: string): boolean {
  return endpointsOf(parse(config)).length > 0;
}

export function ovpnUsername(config: string, tag: string): string | null {
  const [endpoint] = tagged(endpointsOf(parse(config)), tag);
  return (endpoint && textIn(endpoint, "username")) || null;
}

/** Throws when there is no such endpoint. */
export function ovpnJsonWithCredentials(config: string, tag: string, { username, password }: Credentials): string {
  return editTagged(config, tag, (endpoint) => new Map(endpoint).set("username", username).set("password", password));
}

/** Accepts the certificate with this fingerprint and no other; throws when there is no such endpoint. */
export function ovpnJsonTrusting(config: string, tag: string, fingerprint: string): string {
  return editTagged(config, tag, (endpoint) => withTrusted(endpoint, [fingerprint]));
}

/** The next configuration with what the user had entered and accepted in the previous one. */
export function carryOvpnUserEdits(previous: string, next: string): string {
  const config = parse(next);
  const find = finderIn(endpointsOf(parse(previous)), endpointsOf(config));
  const carry = (endpoint: JsonObject) => {
    const before = find(endpoint);
    return before ? withTrustOf(before, withCredentialsOf(before, endpoint)) : endpoint;
  };
  return editEach(config, carry) ?? next;
}

/** An empty object for what has no endpoints. */
const parse = (config: string): JsonObject => parseJsonObject(config) ?? new Map();

const isOvpn = (endpoint: JsonObject) => endpoint.get("type") === ovpnType;
const endpointsOf = (config: JsonObject) => entriesIn(config, "endpoints").filter(isOvpn);

/** An only endpoint is meant by every tag. */
function tagged(endpoints: readonly JsonObject[], tag: string): readonly JsonObject[] {
  const found = endpoints.filter((endpoint) => tagOf(endpoint) === tag);
  return found.length === 0 && endpoints.length === 1 ? endpoints : found;
}

function editTagged(text: string, tag: string, edit: (endpoint: JsonObject) => JsonObject): string {
  const config = parse(text);
  const meant = tagged(endpointsOf(config), tag);
  const edited = editEach(config, (endpoint) => (meant.includes(endpoint) ? edit(endpoint) : endpoint));
  if (edited === null) throw new Error(`no OpenVPN endpoint [${tag}] in the profile to save the change in`);
  return edited;
}

/** Null when all endpoints come back as they were. */
function editEach(config: JsonObject, edit: (endpoint: JsonObject) => JsonObject): string | null {
  const before = itemsIn(config, "endpoints");
  const after = before.map((item): Json => (isJsonObject(item) && isOvpn(item) ? edit(item) : item));
  const isChanged = after.some((item, index) => item !== before[index]);
  return isChanged ? writeJson(setAt(config, ["endpoints"], after), 2) : null;
}

function withTrusted(endpoint: JsonObject, fingerprints: JsonList): JsonObject {
  const before = endpoint.get("tls");
  const tls = new Map(isJsonObject(before) ? before : []);
  tls.delete("certificate");
  tls.delete("certificate_path");
  return new Map(endpoint).set("tls", tls.set("peer_fingerprint", fingerprints));
}

function withCredentialsOf(before: JsonObject, endpoint: JsonObject): JsonObject {
  const username = textIn(before, "username");
  if (!username || textIn(endpoint, "username")) return endpoint;
  return new Map(endpoint).set("username", username).set("password", before.get("password") ?? "");
}

/** Fingerprints beside a certificate are the provider's own; alone, they are what the user accepted. */
function withTrustOf(before: JsonObject, endpoint: JsonObject): JsonObject {
  const [old, tls] = [before.get("tls"), endpoint.get("tls")];
  if (!isJsonObject(old) || old.has("certificate") || !isJsonObject(tls) || tls.has("peer_fingerprint"))
    return endpoint;
  const known = old.get("peer_fingerprint");
  const fingerprints = isJsonList(known) ? known : [textIn(old, "peer_fingerprint")].filter((text) => text !== "");
  return fingerprints.length > 0 ? withTrusted(endpoint, fingerprints) : endpoint;
}

/** Finds the endpoint that one was before: by its server, or by its tag unless that server has another tag now. */
function finderIn(previous: readonly JsonObject[], next: readonly JsonObject[]) {
  const known = previous.map((endpoint) => ({ endpoint, server: serverOf(endpoint) }));
  const servers = new Set(next.map(serverOf));
  return (endpoint: JsonObject): JsonObject | undefined => {
    const server = serverOf(endpoint);
    const sameTag = known.find((other) => tagOf(other.endpoint) === tagOf(endpoint));
    if (sameTag?.server === server) return sameTag.endpoint;
    const sameServer = known.filter((other) => other.server === server);
    if (sameServer.length === 1) return sameServer[0]?.endpoint;
    return sameTag && !servers.has(sameTag.server) ? sameTag.endpoint : undefined;
  };
}

const serverOf = (endpoint: JsonObject) =>
  writeJson(["server", "server_port", "servers", "network"].map((name) => endpoint.get(name) ?? null));
