import type { JsonValue } from "@bufbuild/protobuf";
import type { HttpHeader } from "../../../korvanecore/generated/kcore/fetch_pb.ts";
import type { ProfileHeaders } from "../model/profile_entity.ts";
import type { ReceivedHeaders } from "../model/received_subscription.ts";

/** What subscriptions can say about themselves. */
const known = [
  "profile-title",
  "content-disposition",
  "subscription-userinfo",
  "profile-update-interval",
  "support-url",
  "profile-web-page-url",
  "ipinfo-url",
  "connection-test-url",
  "extra-security",
  "fragment",
  "keep-top",
  "block-quic",
  "serverless",
];

/** One entry for each name. */
export function groupHeaders(headers: readonly Pick<HttpHeader, "name" | "value">[]): ReceivedHeaders {
  const groups = new Map<string, string | string[]>();
  for (const { name, value } of headers) {
    const before = groups.get(name);
    groups.set(name, before === undefined ? value : [before, value].flat());
  }
  return Object.fromEntries(groups);
}

/** The known headers of the response; those that it lacks may stand as comments at the top of the content. */
export function populateHeaders(content: string, response: ReceivedHeaders): ProfileHeaders {
  const comments = headersIn(content);
  const headers: Record<string, JsonValue> = {};
  for (const name of known) {
    const value = response[name] ?? comments[name];
    if (value?.length) headers[name] = typeof value === "string" ? value : [...value];
  }
  return headers;
}

/** Such as "#profile-title: Home". */
function headersIn(content: string): Partial<Record<string, string>> {
  const headers: Record<string, string> = {};
  for (const line of content.split("\n", 10)) {
    const [, name = "", value = ""] = /^(?:#|\/\/)([^:]*):(.*)/.exec(line) ?? [];
    headers[name.trim().toLowerCase()] = value.trim();
  }
  return headers;
}

/** Empty for a header that is missing, and for one that came several times. */
export function headerText(headers: ProfileHeaders | null, name: string): string {
  const value = headers?.[name];
  return typeof value === "string" ? value.trim() : "";
}
