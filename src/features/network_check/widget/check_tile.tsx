import Box from "@mui/material/Box";
import Typography from "@mui/material/Typography";
import type { Translations } from "../../../core/localization/translations.ts";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { FoldingRow } from "../../../core/widget/lists/folding_row.tsx";
import {
  NetworkCheckId,
  NetworkCheckIdSchema,
  type NetworkCheckResult,
  NetworkCheckStatus,
  type NetworkCheckTarget,
} from "../../../korvanecore/generated/kcore/network_tests_pb.ts";
import { enumName } from "../../../korvanecore/rpc_texts.ts";
import { networkCheckColor, StatusIcon } from "./check_status.tsx";

/** One check: how it went, and behind a tap what it asked and who answered. */
export function CheckTile({ result: { id, status, targets } }: { result: NetworkCheckResult }) {
  const t = useTranslations().pages.networkCheck;
  const { title, about } = textsOf(id, t);
  const answered = t.answered({ ok: targets.filter((target) => target.status === OK).length, total: targets.length });
  return (
    <FoldingRow
      icon={<StatusIcon status={status} size={24} />}
      title={title}
      subtitle={
        <Box component="span" sx={{ color: networkCheckColor(status) }}>
          {status === CHECKING ? statusText(status, t) : `${statusText(status, t)} · ${answered}`}
        </Box>
      }
    >
      {about && (
        <Typography variant="bodyMedium" color="textSecondary">
          {about}
        </Typography>
      )}
      {targets.map((target) => (
        <Target key={target.name} target={target} />
      ))}
    </FoldingRow>
  );
}

function Target({ target: { name, status, detail, durationMs } }: { target: NetworkCheckTarget }) {
  const t = useTranslations().pages.networkCheck;
  return (
    <Box sx={{ display: "flex", gap: 1.5 }}>
      <StatusIcon status={status} size={20} />
      <Box sx={{ flexGrow: 1, minWidth: 0, overflowWrap: "anywhere" }}>
        <Typography variant="bodyMedium" color="textPrimary">
          <bdi dir="ltr">{name}</bdi>
        </Typography>
        <Typography variant="bodySmall" color="textSecondary">
          <bdi dir="ltr">{detail}</bdi>
        </Typography>
      </Box>
      {status !== CHECKING && (
        <Typography variant="bodySmall" color="textSecondary">
          {t.time({ ms: durationMs })}
        </Typography>
      )}
    </Box>
  );
}

const { CHECKING, OK, PARTIAL, FAILED } = NetworkCheckStatus;

type Texts = Translations["pages"]["networkCheck"];

function statusText(status: NetworkCheckStatus, { status: t }: Texts): string {
  if (status === OK) return t.ok;
  if (status === PARTIAL) return t.partial;
  return status === FAILED ? t.failed : t.checking;
}

function textsOf(id: NetworkCheckId, { checks }: Texts): { readonly title: string; readonly about?: string } {
  switch (id) {
    case NetworkCheckId.NETWORK_CHECK_HTTP:
      return checks.http;
    case NetworkCheckId.NETWORK_CHECK_SYSTEM_DNS:
      return checks.systemDns;
    case NetworkCheckId.NETWORK_CHECK_UDP_DNS:
      return checks.udpDns;
    case NetworkCheckId.NETWORK_CHECK_TLS:
      return checks.tls;
    case NetworkCheckId.NETWORK_CHECK_QUIC:
      return checks.quic;
    case NetworkCheckId.NETWORK_CHECK_IPV6:
      return checks.ipv6;
    default:
      return { title: enumName(NetworkCheckIdSchema, id) };
  }
}
