import Box from "@mui/material/Box";
import Typography from "@mui/material/Typography";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { StatusPill } from "../../../core/widget/status_pill.tsx";
import { CodeText } from "../../../core/widget/text/code_text.tsx";
import type { ServiceCheckStep } from "../../../korvanecore/generated/kcore/service_check_pb.ts";

/** One request that a check made through the proxy, and what came of it. */
export function StepCard({ step }: { step: ServiceCheckStep }) {
  const t = useTranslations().dialogs.serviceCheck.sheet;
  const { url, code, durationMs, size, server, contentType, error, redirects, location, found, excerpt } = step;
  const type = contentType.split(";")[0];
  return (
    <Box sx={card}>
      <Typography variant="bodySmall" dir="ltr" data-selectable sx={{ fontFamily: "monospace", fontWeight: 600 }}>
        GET {url}
      </Typography>
      <Box sx={{ display: "flex", flexWrap: "wrap", gap: 0.75 }}>
        <StatusPill tone={toneOf(code)}>{code ? `HTTP ${code}` : t.noAnswer}</StatusPill>
        <StatusPill tone="neutral">{t.time({ ms: durationMs })}</StatusPill>
        {code !== 0 && <StatusPill tone="neutral">{sizeText(Number(size))}</StatusPill>}
        {server && <StatusPill tone="neutral">{server}</StatusPill>}
        {type && <StatusPill tone="neutral">{type}</StatusPill>}
      </Box>
      {error && (
        <Typography variant="bodySmall" color="error">
          {t.error({ error })}
        </Typography>
      )}
      <Texts label={t.redirects} texts={redirects.map((redirect) => `→ ${redirect}`)} />
      <Texts label={t.location} texts={[location]} />
      <Texts label={t.found} texts={found} />
      <Texts label={t.answer} texts={[excerpt]} />
    </Box>
  );
}

const card = { display: "grid", gap: 1, p: 1.5, border: 1, borderColor: "outlineVariant", borderRadius: 3 };

function Texts({ label, texts }: { label: string; texts: readonly string[] }) {
  const text = texts.filter(Boolean).join("\n");
  if (!text) return null;
  return (
    <Box sx={{ display: "grid", gap: 0.5 }}>
      <Typography variant="labelMedium" color="textSecondary">
        {label}
      </Typography>
      <CodeText>{text}</CodeText>
    </Box>
  );
}

function toneOf(code: number) {
  if (code === 0 || code >= 400) return "error";
  return code < 300 ? "success" : "primary";
}

function sizeText(bytes: number): string {
  if (bytes < 1024) return `${bytes} B`;
  return bytes < 2 ** 20 ? `${(bytes / 1024).toFixed(1)} KB` : `${(bytes / 2 ** 20).toFixed(1)} MB`;
}
