/*
 * Builds a report of service checks from a fixed table, with no request sent. The caller passes
 * how many verdicts are in, and each call makes the whole report anew, so a growing count plays
 * the progress of a check. The exit address decides whether the table's verdicts apply at all, and
 * it supplies the region and the address details.
 */
import type { MessageInitShape } from "@bufbuild/protobuf";
import type { IpInfo } from "../../../src/korvanecore/generated/kcore/outbounds_pb.ts";
import {
  ServiceCategory,
  type ServiceCheckReportSchema,
  type ServiceCheckResultSchema,
  ServiceStatus,
} from "../../../src/korvanecore/generated/kcore/service_check_pb.ts";

const { AI, STREAMING, SOCIAL, IP_REPUTATION } = ServiceCategory;
const { CHECKING, AVAILABLE, PARTIAL, BLOCKED, UNKNOWN, FAILED } = ServiceStatus;

/** Each service with its verdict; together they show every status and most details. */
const services: readonly [id: string, ServiceCategory, ServiceStatus, detail?: string][] = [
  ["chatgpt", AI, AVAILABLE],
  ["claude", AI, BLOCKED, "unavailable in this region"],
  ["gemini", AI, PARTIAL, "Google places the address in IR"],
  ["grok", AI, AVAILABLE],
  ["copilot", AI, AVAILABLE],
  ["antigravity", AI, AVAILABLE],
  ["notebooklm", AI, AVAILABLE],
  ["qwen", AI, UNKNOWN, "Cloudflare asks the browser to prove it is a person"],
  ["meta_ai", AI, BLOCKED, "not offered in this region"],
  ["netflix", STREAMING, PARTIAL, "originals only"],
  ["youtube_premium", STREAMING, AVAILABLE, "offered from €12.99"],
  ["youtube_music", STREAMING, UNKNOWN, "the Premium page offers no plan and gives no reason"],
  ["spotify", STREAMING, AVAILABLE],
  ["prime_video", STREAMING, AVAILABLE],
  ["tiktok", SOCIAL, AVAILABLE, "the page tells no region: the country of the address"],
  ["google_search", IP_REPUTATION, PARTIAL, "Google asks for a CAPTCHA"],
  ["wikipedia_editing", IP_REPUTATION, BLOCKED, "editing blocked"],
  ["steam", IP_REPUTATION, AVAILABLE],
  ["playstation", IP_REPUTATION, FAILED],
  ["ip_type", IP_REPUTATION, PARTIAL, "datacenter"],
];

/**
 * The count of verdicts at which a report is done.
 */
export const serviceCount = services.length;

/** The report after so many verdicts, through a proxy with this exit address; without one nothing answers. */
export function serviceReport(
  tag: string,
  exit: IpInfo | undefined,
  verdicts: number,
): MessageInitShape<typeof ServiceCheckReportSchema> {
  const results = services.map(([id, category, status, detail], index) => {
    // Verdicts come in table order: with 3 of them, indexes 0 to 2 have results and the rest are
    // still checking.
    if (index >= verdicts) return { id, category, status: CHECKING };
    // Without an exit the table's verdict and detail are both dropped, and the service fails.
    return exit ? resultOf(id, category, status, detail, exit.countryCode) : resultOf(id, category, FAILED);
  });
  // Only the exact count ends the report; a larger one would leave it unfinished for good.
  const done = verdicts === services.length;
  return verdicts > 0 && exit ? { tag, results, done, ip: exit.ip, address: addressOf(exit) } : { tag, results, done };
}

/**
 * Place, number and owner come from the exit; time zone, provider, risk score and source are the
 * same for every address.
 */
function addressOf({ ip, countryCode, region, city, asn, org, latitude, longitude }: IpInfo) {
  const place = { ip, countryCode, region, city, latitude, longitude, timezone: "UTC" };
  const owner = { asn: `AS${asn}`, org, isp: "Example Hosting" };
  return { ...place, ...owner, datacenter: true, riskScore: 40, source: "address-info.example" };
}

function resultOf(
  id: string,
  category: ServiceCategory,
  status: ServiceStatus,
  detail?: string,
  countryCode?: string,
): MessageInitShape<typeof ServiceCheckResultSchema> {
  const url = `https://${id.replace("_", "-")}.example/`;
  // A failure has neither detail nor region, just one step that ran out of time.
  if (status === FAILED) {
    return { id, category, status, steps: [{ url, durationMs: 5000n, error: "no answer within 5 s" }] };
  }
  const step = {
    url,
    code: status === BLOCKED ? 403 : 200,
    durationMs: 180n,
    size: 14_336n,
    contentType: "text/html; charset=utf-8",
    server: "example",
    found: detail ? [detail] : [],
    excerpt: status === BLOCKED ? "<title>Not available here</title>" : "",
  };
  const moved = { url, code: 302, durationMs: 90n, server: "example", location: `${url}welcome` };
  const steps = category === STREAMING ? [moved, { ...step, url: moved.location }] : [step];
  return { id, category, status, detail, region: status === AVAILABLE ? countryCode : "", steps };
}
