import Box from "@mui/material/Box";
import Typography from "@mui/material/Typography";
import type { ReactNode } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import type { RouteTestResponse } from "../../../korvanecore/generated/kcore/connections_pb.ts";
import { displayChain, displayTag } from "../model/connection_texts.ts";
import { ChainText } from "./chain_text.tsx";

/** The core's answer, from the name of the target to the outbound that carries the traffic. */
export function RouteTestResult({ answer }: { answer: RouteTestResponse }) {
  const t = useTranslations().pages.connections.routeTest;
  const { domain, destination, inbound, addresses, dnsError, dnsRules, dnsServers, ruleIndex, error } = answer;
  if (error && !answer.outbound && !answer.rule && ruleIndex < 0) {
    return <Typography color="error">{t.error({ message: error })}</Typography>;
  }
  const hasLookup = addresses.length > 0 || dnsError !== "";
  return (
    <Box data-selectable sx={{ display: "grid", gap: 1.5, overflowWrap: "anywhere" }}>
      {destination && (
        <Typography variant="titleSmall" component="h3">
          <bdi>{[destination, inbound].filter(Boolean).join("  ·  ")}</bdi>
        </Typography>
      )}
      {domain && hasLookup && (
        <Fact label={t.dnsAnswer} color={addresses.length > 0 ? undefined : "error"}>
          {addresses.join(", ") || dnsError}
        </Fact>
      )}
      {domain && (hasLookup || dnsRules.length > 0) && (
        <Fact label={t.dnsRules}>{dnsRules.map(ruleLine).join("\n") || t.noDnsRule}</Fact>
      )}
      {dnsServers.length > 0 && (
        <Fact label={t.dnsServers}>{dnsServers.map(({ tag, type }) => `${displayTag(tag)} (${type})`).join(", ")}</Fact>
      )}
      <Fact label={t.rule}>{ruleIndex < 0 ? t.noRule : ruleLine({ ...answer, index: ruleIndex })}</Fact>
      <Verdict answer={answer} />
      <Typography variant="bodySmall" color="textSecondary">
        {t.note}
      </Typography>
    </Box>
  );
}

function Verdict({ answer: { action, error, chain, outbound } }: { answer: RouteTestResponse }) {
  const t = useTranslations().pages.connections.routeTest;
  if (action.startsWith("hijack-dns")) return <Fact label={t.outbound}>{t.dnsHijack}</Fact>;
  if (error) {
    return (
      <Fact label={t.blocked} color="error">
        {error}
      </Fact>
    );
  }
  const names = displayChain(chain);
  return (
    <Fact label={t.outbound} color="primary">
      <ChainText names={names.length > 0 ? names : [displayTag(outbound)]} />
    </Fact>
  );
}

const ruleLine = ({ index, rule, action }: { index: number; rule: string; action: string }) =>
  `[${index}] ${rule} => ${action}`;

function Fact({
  label,
  color,
  children,
}: {
  label: string;
  color?: "primary" | "error" | undefined;
  children: ReactNode;
}) {
  return (
    <div>
      <Typography variant="labelMedium" component="div" color="textSecondary">
        {label}
      </Typography>
      <Typography variant="bodyMedium" component="div" color={color} sx={{ whiteSpace: "pre-line" }}>
        <bdi>{children}</bdi>
      </Typography>
    </div>
  );
}
