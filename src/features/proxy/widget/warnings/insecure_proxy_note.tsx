import Typography from "@mui/material/Typography";
import type { Translations } from "../../../../core/localization/translations.ts";
import { useTranslations } from "../../../../core/localization/use_translations.ts";

const reasons = {
  plaintext: "plaintext",
  no_cipher: "noCipher",
  weak_cipher: "weakCipher",
  tls_insecure: "tlsInsecure",
} as const;

/** What is wrong with a proxy that the core calls insecure. */
function insecureReasonText({ pages }: Translations, reason: string): string {
  const texts = pages.proxies.insecure;
  return Object.hasOwn(reasons, reason) ? texts[reasons[reason as keyof typeof reasons]] : texts.unknown({ reason });
}

export function InsecureProxyNote({ reason }: { reason: string }) {
  const t = useTranslations();
  return (
    <>
      <Typography variant="bodyMedium">{insecureReasonText(t, reason)}</Typography>
      <Typography variant="bodySmall">{t.pages.proxies.insecure.advice}</Typography>
    </>
  );
}
