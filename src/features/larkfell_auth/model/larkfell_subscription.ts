import type { JsonObject, JsonValue } from "@bufbuild/protobuf";
import { webAddresses } from "../../../core/model/web_addresses.ts";
import { isPlainObject } from "../../../core/utils/plain_json.ts";
import { inJapan } from "./in_japan.ts";
import { larkfellTexts } from "./larkfell_texts.ts";

/** A plan that the customer has subscribed to. */
export interface LarkfellSubscription {
  readonly id: string;
  readonly planName: string;
  /** The link that becomes a profile; none while the portal has none for the plan. */
  readonly v2ray: string | null;
  /** The portal's word for it. */
  readonly status: string;
  readonly trafficGB: number | null;
  readonly trafficUsedGB: number | null;
  readonly endDate: Date | null;
}

export const LarkfellSubscription = {
  /** Throws when a member is of another type than the portal's. */
  fromJson(json: JsonObject): LarkfellSubscription {
    const { id = null, plan, subUrls } = json;
    const links = isPlainObject(subUrls) ? subUrls : {};
    return {
      id: String(id),
      planName: planNameOf(plan) ?? "Larkfell",
      v2ray: (typeof links.v2ray === "string" && links.v2ray) || linkOf(member(json, "aggSubId", "string")),
      status: member(json, "status", "string") ?? "unknown",
      trafficGB: member(json, "trafficGB", "number"),
      trafficUsedGB: member(json, "trafficUsedGB", "number"),
      endDate: dateOf(json.endDate),
    };
  },

  connectable: ({ status }: LarkfellSubscription): boolean => status === "active" || status === "grace_period",

  statusLabel: ({ status }: LarkfellSubscription): string => larkfellTexts.status[status] ?? status,

  /** Such as "12.50 / 100 GB". */
  trafficLabel({ trafficGB, trafficUsedGB }: LarkfellSubscription): string {
    const figures = [trafficUsedGB, trafficGB].filter((gigabytes) => gigabytes !== null);
    return trafficGB === null ? "—" : `${figures.map(formatGigabytes).join(" / ")} GB`;
  },

  /** Such as "2025-01-06 05:07 (JST)". */
  endLabel({ endDate }: LarkfellSubscription): string {
    if (!endDate) return "—";
    const { day, time } = inJapan(endDate);
    return `${day} ${time} (JST)`;
  },
};

const linkOf = (aggSubId: string | null) =>
  aggSubId ? `${webAddresses.provider}/api/sub/${encodeURIComponent(aggSubId.toWellFormed())}` : null;

const formatGigabytes = (gigabytes: number) => gigabytes.toFixed(Number.isInteger(gigabytes) ? 0 : 2);

function planNameOf(plan: JsonValue | undefined): string | null {
  if (!isPlainObject(plan)) return null;
  if (!isPlainObject(plan.name)) return member(plan, "name", "string");
  const names = plan.name;
  const language = ["zh", "ja", "en"].find((code) => (names[code] ?? null) !== null);
  return language ? member(names, language, "string") : null;
}

interface Types {
  string: string;
  number: number;
}

/** None when it is missing. */
function member<T extends keyof Types>(json: JsonObject, name: string, type: T): Types[T] | null {
  const value = json[name] ?? null;
  if (value === null || typeof value === type) return value as Types[T] | null;
  throw new Error(`"${name}" is no ${type}`);
}

function dateOf(value: JsonValue | undefined): Date | null {
  const text = String(value);
  const date = new Date(text);
  return /^\d{4}-/.test(text) && !Number.isNaN(date.getTime()) ? date : null;
}
