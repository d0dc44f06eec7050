import BoltIcon from "@mui/icons-material/BoltRounded";
import SplitIcon from "@mui/icons-material/CallSplitRounded";
import ChevronRightIcon from "@mui/icons-material/ChevronRightRounded";
import LayersIcon from "@mui/icons-material/LayersRounded";
import Box from "@mui/material/Box";
import ButtonBase from "@mui/material/ButtonBase";
import Typography from "@mui/material/Typography";
import { useTranslations } from "../../../../core/localization/use_translations.ts";
import { dialogNotifierProvider } from "../../../../core/router/dialog/dialog_notifier.ts";
import { useRouter } from "../../../../core/router/go_router_notifer.ts";
import { useContainer, useWatch } from "../../../../core/state/react.tsx";
import { color } from "../../../../core/theme/css_colors.ts";
import { DefaultProxy } from "../../../../singbox/model/default_proxy.ts";
import { ConfigOptions } from "../../../settings/data/config_options.ts";
import type { ActiveProxyCardData } from "../../model/active_proxy_card_data.ts";
import { OutboundInfoCard } from "../../model/outbound_info_card.ts";
import { activeProxyNotifierProvider } from "../../notifier/active_proxy_notifier.ts";
import { ProxyTypeLabel } from "../proxy_type_label.tsx";
import { ServerSpeedChip } from "../speed_test/server_speed_chip.tsx";
import { AddressSlot } from "./address_slot.tsx";
import { FlagSlot } from "./flag_slot.tsx";
import { StepRow } from "./step_row.tsx";
import { StrategyChip } from "./strategy_chip.tsx";

/** The proxy that carries the traffic, and who has picked it. */
export function ServerStepRow({ card }: { card: ActiveProxyCardData }) {
  const { pages } = useTranslations();
  const app = useContainer();
  const router = useRouter();
  const { server, serverStep: step, name } = card;
  const serverName = OutboundInfoCard.name(server);
  const isConnected = step === "connected";
  const showInfo = () => {
    app.read(activeProxyNotifierProvider.notifier).urlTest();
    void app.read(dialogNotifierProvider).showProxyInfo(server);
  };
  return (
    <StepRow
      step={step}
      label={`${pages.proxies.activeProxy}: ${serverName}`}
      onTap={() => router.go("proxies")}
      minHeight={76}
      background={color.card}
      picture={
        <ButtonBase aria-label={serverName} onClick={showInfo} sx={{ borderRadius: 3, "&::after": fingerRoom }}>
          <FlagSlot
            outbound={isConnected ? server : undefined}
            size={44}
            isDimmed={step === "waiting" || step === "failed"}
          />
        </ButtonBase>
      }
      aside={isConnected && <ServerSpeedChip key={server.tag} server={server} />}
      trailing={<ChevronRightIcon data-directed color="action" sx={{ mx: 1.5 }} />}
    >
      <Box sx={{ display: "flex", flexWrap: "wrap", alignItems: "center", columnGap: 1 }}>
        {name && <PickedBy group={name} />}
        {name !== "balance" && (
          <Typography variant="titleMedium" dir="auto" noWrap sx={{ opacity: step === "waiting" ? 0.6 : 1 }}>
            {serverName}
          </Typography>
        )}
      </Box>
      <Typography
        variant="bodyMedium"
        component="div"
        color={step === "failed" ? "error" : "textSecondary"}
        sx={{ display: "flex", flexWrap: "wrap", alignItems: "center", columnGap: 2, clipPath: "inset(-20px -5px)" }}
      >
        <Subtitle card={card} />
      </Typography>
    </StepRow>
  );
}

const fingerRoom = { content: '""', position: "absolute", inset: "-16px -8px" };

/** The group that has picked the server, and by which goal. */
function PickedBy({ group }: { group: string }) {
  const { autoSelect } = useTranslations().pages.settings;
  const goal = useWatch(ConfigOptions.defaultProxy);
  const icon = { color: "primary", sx: { fontSize: 16 } } as const;
  if (group === "lowest") {
    return (
      <Box sx={{ ...line, flexWrap: "nowrap" }}>
        <BoltIcon
          {...icon}
          sx={{ ...icon.sx, "@media (max-width: 359px)": { display: "none" } /* the goal needs the room */ }}
        />
        <StrategyChip goal="lowest" />
      </Box>
    );
  }
  const isBalance = group === "balance";
  return (
    <Box sx={line}>
      {isBalance ? <SplitIcon {...icon} /> : <LayersIcon {...icon} />}
      <Typography variant="titleSmall" color="primary" dir="auto" noWrap>
        {isBalance ? autoSelect.balanceGroup : group}
      </Typography>
      {isBalance && <StrategyChip goal={DefaultProxy.balanceGroupMode(goal)} />}
    </Box>
  );
}

/** Lies between the two texts, or is clipped where the second one begins a line. */
const dot = { content: '"·"', position: "absolute", left: -10 };

const line = { display: "flex", flexWrap: "wrap", alignItems: "center", gap: 0.5, minWidth: 0 };

function Subtitle({ card: { server, serverStep, name, chainStatus } }: { card: ActiveProxyCardData }) {
  const { noneResponding, notResponding } = useTranslations().pages.proxies;
  const proxy = useWatch(activeProxyNotifierProvider.notifier);
  if (serverStep === "connecting") return <ProxyTypeLabel type={server.type} />;
  if (serverStep === "failed") return name === "lowest" ? noneResponding : notResponding;
  return (
    <>
      <AddressSlot
        outbound={serverStep === "connected" ? server : undefined}
        isFinal={chainStatus === "unblocker"}
        onLongPress={() => proxy.urlTest()}
      />
      <Box sx={{ display: "flex", minWidth: 0, position: "relative", "&::before": dot }}>
        <ProxyTypeLabel type={server.type} />
      </Box>
    </>
  );
}
