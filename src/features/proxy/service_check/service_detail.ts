import type { Translations } from "../../../core/localization/translations.ts";

type Texts = Translations["dialogs"]["serviceCheck"]["details"];

/** What the engine's English details mean; it may have others. */
const known = new Map<string, (t: Texts) => string>(
  Object.entries({
    "originals only": (t) => t.originalsOnly,
    "Google asks for a CAPTCHA": (t) => t.captcha,
    "editing blocked": (t) => t.editingBlocked,
    "Cloudflare asks the browser to prove it is a person": (t) => t.challenge,
    "the Premium page offers no plan and gives no reason": (t) => t.noPlan,
    "the page tells no region: the country of the address": (t) => t.addressCountry,
    "not offered in this region": (t) => t.notOffered,
    "not available": (t) => t.notOffered,
    "unsupported country": (t) => t.notOffered,
    "unavailable in this region": (t) => t.notOffered,
  } satisfies Record<string, (t: Texts) => string>),
);

export function serviceDetail({ dialogs }: Translations, detail: string): string {
  const { details } = dialogs.serviceCheck;
  const country = /^Google places the address in ([A-Z]{2})$/.exec(detail)?.[1];
  if (country) return details.googlePlaces({ country });
  const price = /^offered from (.*)$/s.exec(detail)?.[1];
  if (price !== undefined) return details.offeredFrom({ price });
  return known.get(detail)?.(details) ?? detail;
}
