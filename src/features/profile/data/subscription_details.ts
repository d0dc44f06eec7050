import { isUrl } from "../../../core/utils/text/text_checks.ts";
import type { ProfileEntity, ProfileHeaders, ProfileOptions } from "../model/profile_entity.ts";
import { SubscriptionInfo } from "../model/subscription_info.ts";
import type { UserOverride } from "../model/user_override.ts";
import { profileName } from "./profile_name.ts";
import { headerText } from "./subscription_headers.ts";

/**
 * The profile with everything that follows from its headers, its link, its content and the user's choices. Once it has a
 * name, the content makes no difference.
 */
export function withDetails<T extends ProfileEntity>(profile: T, content = ""): T {
  const { populatedHeaders: headers, userOverride } = profile;
  const named = { ...profile, name: profileName(profile, content) };
  if (profile.type === "local") return named;
  const readUrl = (name: string) => (isUrl(headerText(headers, name)) ? headerText(headers, name) : null);
  return {
    ...named,
    options: updateOptions(headers, userOverride),
    subInfo: readUserInfo(headerText(headers, "subscription-userinfo")),
    webPageUrl: readUrl("profile-web-page-url"),
    supportUrl: readUrl("support-url"),
  };
}

const hoursOfYear = 8760;

function updateOptions(headers: ProfileHeaders | null, own: UserOverride | null): ProfileOptions | null {
  const asked = headerText(headers, "profile-update-interval");
  const askedHours = /^\d+$/.test(asked) ? Math.min(Number(asked), hoursOfYear) : 0;
  const ownHours = Math.max(own?.updateInterval ?? 0, 0);
  const hours = own?.isAutoUpdateDisable ? 0 : ownHours || askedHours;
  return hours > 0 ? { updateInterval: hours * 3_600_000 } : null;
}

/** "upload=1; download=2; total=3; expire=4", with all four. */
function readUserInfo(header: string): SubscriptionInfo | null {
  const fields = header.split(";").map((field) => field.split("="));
  const { upload, download, total, expire }: Partial<Record<string, number | null>> = Object.fromEntries(
    fields.filter(({ length }) => length > 1).map(([name = "", value = ""]) => [name.trim(), readAmount(value)]),
  );
  if (upload == null || download == null || total === undefined || expire === undefined) return null;
  const end = new Date((expire ?? 0) * 1000);
  const hasEnd = end >= earliestEnd && end <= SubscriptionInfo.never;
  return {
    upload,
    download,
    total: total || SubscriptionInfo.unlimited,
    expire: hasEnd ? end : SubscriptionInfo.never,
  };
}

/** Servers write 0 and the like for a subscription without an end. */
const earliestEnd = new Date(1_000_000_000_000);

function readAmount(text: string): number | null {
  const isAmount = /^\s*(?:\d+(?:\.\d*)?|\.\d+)(?:e[+-]?\d+)?\s*$/i.test(text);
  return isAmount ? Math.min(Math.trunc(Number(text)), Number.MAX_SAFE_INTEGER) : null;
}
