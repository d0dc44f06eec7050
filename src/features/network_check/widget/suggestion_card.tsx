import BoltIcon from "@mui/icons-material/BoltRounded";
import CloudOffIcon from "@mui/icons-material/CloudOffRounded";
import DnsIcon from "@mui/icons-material/DnsOutlined";
import HttpIcon from "@mui/icons-material/HttpRounded";
import LockIcon from "@mui/icons-material/LockOutlined";
import LoginIcon from "@mui/icons-material/LoginRounded";
import PublicIcon from "@mui/icons-material/PublicRounded";
import Box from "@mui/material/Box";
import Card from "@mui/material/Card";
import Typography from "@mui/material/Typography";
import type { Translations } from "../../../core/localization/translations.ts";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { tint } from "../../../core/theme/css_colors.ts";
import { NetworkCheckStatus, NetworkSuggestion } from "../../../korvanecore/generated/kcore/network_tests_pb.ts";
import { networkCheckColor } from "./check_status.tsx";

/** What is likely to get out of this network. */
export function SuggestionCard({ suggestion }: { suggestion: NetworkSuggestion }) {
  const { Icon, status, text } = lookOf(suggestion);
  const t = useTranslations().pages.networkCheck.suggestion[text];
  const tone = networkCheckColor(status);
  return (
    <Card role="status" sx={{ display: "flex", gap: 2, p: 2, border: `1px solid ${tint(tone, 60)}` }}>
      <Icon sx={{ fontSize: 32, color: tone }} />
      <Box sx={{ display: "grid", gap: 0.5, minWidth: 0 }}>
        <Typography variant="titleMedium" component="h2">
          {t.title}
        </Typography>
        <Typography variant="bodyMedium">{t.text}</Typography>
      </Box>
    </Card>
  );
}

interface Look {
  readonly Icon: typeof BoltIcon;
  readonly status: NetworkCheckStatus;
  readonly text: keyof Translations["pages"]["networkCheck"]["suggestion"];
}

function lookOf(suggestion: NetworkSuggestion): Look {
  const { OK, PARTIAL, FAILED } = NetworkCheckStatus;
  switch (suggestion) {
    case NetworkSuggestion.OPEN:
      return { Icon: PublicIcon, status: OK, text: "open" };
    case NetworkSuggestion.TLS:
      return { Icon: LockIcon, status: PARTIAL, text: "tls" };
    case NetworkSuggestion.UDP:
      return { Icon: BoltIcon, status: PARTIAL, text: "udp" };
    case NetworkSuggestion.PLAIN:
      return { Icon: HttpIcon, status: PARTIAL, text: "plain" };
    case NetworkSuggestion.DNS_TUNNEL:
      return { Icon: DnsIcon, status: PARTIAL, text: "dnsTunnel" };
    case NetworkSuggestion.CAPTIVE:
      return { Icon: LoginIcon, status: PARTIAL, text: "captive" };
    default:
      return { Icon: CloudOffIcon, status: FAILED, text: "offline" };
  }
}
