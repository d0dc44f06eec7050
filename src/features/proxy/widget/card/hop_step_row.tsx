import DoorIcon from "@mui/icons-material/MeetingRoomRounded";
import ShieldIcon from "@mui/icons-material/ShieldRounded";
import Box from "@mui/material/Box";
import Typography from "@mui/material/Typography";
import { useTranslations } from "../../../../core/localization/use_translations.ts";
import { dialogNotifierProvider } from "../../../../core/router/dialog/dialog_notifier.ts";
import { useRouter } from "../../../../core/router/go_router_notifer.ts";
import { useContainer } from "../../../../core/state/react.tsx";
import { color, tint } from "../../../../core/theme/css_colors.ts";
import { disc } from "../../../../core/theme/disc.ts";
import { ChainMode } from "../../../../singbox/model/chain_mode.ts";
import { ChainModeIcon } from "../../../chain/widget/chain_mode_icon.tsx";
import type { ActiveProxyCardData, StepStatus } from "../../model/active_proxy_card_data.ts";
import { OutboundStateIcon } from "../outbound_state_icon.tsx";
import { ProxyTypeLabel } from "../proxy_type_label.tsx";
import { AddressSlot } from "./address_slot.tsx";
import { Alternating } from "./alternating.tsx";
import { FlagSlot } from "./flag_slot.tsx";
import { StepRow } from "./step_row.tsx";

interface Props {
  card: ActiveProxyCardData;
  step: StepStatus;
}

/** The hop that the tunnel is chained through. */
export function HopStepRow({ card, step }: Props) {
  const { pages } = useTranslations();
  const app = useContainer();
  const router = useRouter();
  const { hop, chainStatus, chainMode } = card;
  const isUnblocker = chainStatus === "unblocker";
  const { title } = pages.settings.chain.levels[isUnblocker ? "unblocker" : "extraSecurity"];
  const accent = chainMode === "profile" ? "primary" : isUnblocker ? "warning" : "success";
  const isBusy = step === "slow" || step === "connecting";
  const openOptions = () => router.go("chainOptions");
  return (
    <StepRow
      step={step}
      label={title}
      onTap={hop ? () => void app.read(dialogNotifierProvider).showProxyInfo(hop) : openOptions}
      onLongPress={openOptions}
      minHeight={52}
      background={`color-mix(in srgb, ${color[accent]} 12%, ${color.card})`}
      picture={
        isBusy ? (
          <OutboundStateIcon status={hop?.status} isSlow={step === "slow"} />
        ) : (
          <FlagSlot
            outbound={step === "connected" ? hop : undefined}
            size={32}
            isDimmed={step === "waiting" || step === "failed"}
          />
        )
      }
      aside={
        <Box sx={{ ...chip, bgcolor: tint(color[accent], 16), color: `${accent}.main` }}>
          {isUnblocker ? <DoorIcon data-directed fontSize="small" /> : <ShieldIcon fontSize="small" />}
          {title}
          <ChainModeBadge mode={chainMode} />
        </Box>
      }
    >
      <Typography variant="bodyMedium" component="div" color={step === "failed" ? "error" : "textSecondary"}>
        <Title card={card} step={step} />
      </Typography>
    </StepRow>
  );
}

const chip = {
  position: "relative",
  flex: "none",
  display: "flex",
  alignItems: "center",
  gap: 0.5,
  minHeight: 28,
  mr: 1.5,
  pl: 0.75,
  pr: 1.5,
  borderRadius: "14px",
  typography: "labelLarge",
};

function Title({ card: { hop, chainMode, chainStatus }, step }: Props) {
  const t = useTranslations();
  const type = hop ? <ProxyTypeLabel type={hop.type} /> : ChainMode.present(chainMode, t);
  if (step === "waiting") return null;
  if (step === "failed") return t.connection.failed;
  if (step === "slow") return <Alternating first={t.connection.slow} second={type} />;
  if (step === "connecting") return type;
  return <AddressSlot outbound={hop} isFinal={chainStatus === "extraSecurity"} />;
}

function ChainModeBadge({ mode }: { mode: ChainMode }) {
  return (
    <Box sx={badge}>
      <ChainModeIcon mode={mode} size={12} />
    </Box>
  );
}

const badge = {
  ...disc(18),
  position: "absolute",
  top: -6,
  right: -6,
  bgcolor: "surfaceContainerHighest",
  boxShadow: "0 0 0 1.5px var(--surface)",
};
