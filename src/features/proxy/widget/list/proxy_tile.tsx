import CheckIcon from "@mui/icons-material/CheckRounded";
import HistoryIcon from "@mui/icons-material/HistoryRounded";
import PinIcon from "@mui/icons-material/PushPinRounded";
import Box from "@mui/material/Box";
import ButtonBase from "@mui/material/ButtonBase";
import Tooltip from "@mui/material/Tooltip";
import Typography from "@mui/material/Typography";
import { memo, type ReactNode, useDeferredValue, useId } from "react";
import { useTranslations } from "../../../../core/localization/use_translations.ts";
import { dialogNotifierProvider } from "../../../../core/router/dialog/dialog_notifier.ts";
import { useContainer, useWatch } from "../../../../core/state/react.tsx";
import { chosen, color, surface } from "../../../../core/theme/css_colors.ts";
import { still } from "../../../../core/theme/motion.ts";
import { DateTimeFormatter } from "../../../../core/utils/format/date_time_formatter.ts";
import { sameValue } from "../../../../core/utils/same_value.ts";
import { longPress } from "../../../../core/widget/focus/long_press.ts";
import { TapRow } from "../../../../core/widget/lists/tap_row.tsx";
import { AnimatedSwitch } from "../../../../core/widget/motion/animated_switch.tsx";
import type { OutboundInfo } from "../../../../korvanecore/generated/kcore/outbounds_pb.ts";
import { activeProfileProvider } from "../../../profile/data/active_profile.ts";
import { KeepTopProfile } from "../../keep_top/keep_top_profile.ts";
import { isBusy, speedOf } from "../../model/measure.ts";
import { OutboundInfoCard } from "../../model/outbound_info_card.ts";
import { proxiesOverviewNotifierProvider } from "../../notifier/proxies_overview_notifier.ts";
import { ProxyTypeLabel } from "../proxy_type_label.tsx";
import { UploadSpeedChip } from "../speed_test/upload_speed_chip.tsx";
import { InsecureProxyBadge, ServerUpgradeBadge } from "./proxy_badges.tsx";
import { ProxyDelay } from "./proxy_delay.tsx";
import { ProxyTileFlag } from "./proxy_tile_flag.tsx";

interface Props {
  proxy: OutboundInfo;
  isSelected: boolean;
  /** From `tileCorners`. */
  corners: string;
  onSelect: (tag: string) => void;
  /** While thousands are tested at once nothing in the row moves. */
  isQuiet?: boolean;
  /** Whether a tap on the delay or the speeds tests them; without any measures the row only names the proxy. */
  measures?: "test" | "tell" | "none";
}

/** One of a group's outbounds. The core sends all of them anew with every change: most tiles stay as they are. */
export const ProxyTile = memo(function ProxyTile(props: Props) {
  const { proxy, isSelected, corners, onSelect, isQuiet, measures = "test" } = props;
  const t = useTranslations();
  const app = useContainer();
  const proxies = () => app.read(proxiesOverviewNotifierProvider.notifier);
  const delayId = useId();
  const { tag } = proxy;
  const select = () => onSelect(tag);
  const name = OutboundInfoCard.displayName(proxy, t);
  const state = OutboundInfoCard.rowState(proxy);
  const isDimmed = state === "failed" || state === "resting";
  const upload = speedOf(proxy, "upload");
  const download = speedOf(proxy, "download");
  const hasSpeeds = upload.kind !== "none" || download.kind !== "none";
  const isDead = state === "pingFailed" && upload.kind === "failed" && download.kind === "failed";
  const delay = (
    <AnimatedSwitch id={state}>
      <ProxyDelay proxy={proxy} />
    </AnimatedSwitch>
  );
  return (
    <TapRow
      label={name}
      isSelected={isSelected}
      onTap={select}
      onLongPress={() => void app.read(dialogNotifierProvider).showProxyInfo(proxy)}
      sx={{
        ...(isSelected ? chosen : surface(color.card)),
        minHeight: 72,
        pl: 1.5,
        pr: 1,
        py: 1,
        borderRadius: corners,
        ...(isQuiet && still),
      }}
    >
      <Box sx={{ flex: "none" }}>
        <ProxyTileFlag proxy={proxy} isDimmed={isDimmed} isStill={isQuiet || measures === "none"} />
      </Box>
      <Box sx={{ flexGrow: 1, minWidth: 0, ml: 1.5 }}>
        <Typography variant="bodyLarge" color={isDimmed ? "textSecondary" : undefined} noWrap sx={{ display: "flex" }}>
          <bdi style={{ overflow: "hidden", textOverflow: "ellipsis" }}>{name}</bdi>
        </Typography>
        <Typography
          variant="bodyMedium"
          component="div"
          color="textSecondary"
          sx={{ display: "flex", flexWrap: "wrap", columnGap: 0.75 }}
        >
          <Subtitle proxy={proxy} onTap={select} />
        </Typography>
      </Box>
      {isSelected && <CheckIcon color="primary" />}
      <Box sx={{ flex: "none", display: "grid", justifyItems: "end" }}>
        {measures === "test" && (
          <ButtonBase
            aria-label={t.pages.proxies.testDelay}
            aria-describedby={delayId}
            onClick={() => proxies().urlTest(tag)}
            {...longPress(isBusy(upload) ? undefined : () => proxies().uploadTest(tag))}
            sx={{ minWidth: 48, minHeight: hasSpeeds ? 32 : 48, px: 1, borderRadius: 3 }}
          >
            <div id={delayId}>{delay}</div>
          </ButtonBase>
        )}
        {measures === "tell" && <Box sx={{ px: 1 }}>{delay}</Box>}
        {hasSpeeds && !isDead && (
          <UploadSpeedChip
            compact
            upload={upload}
            download={download}
            {...(measures === "test" && {
              onUpload: () => proxies().uploadTest(tag),
              onDownload: () => proxies().downloadTest(tag),
            })}
          />
        )}
      </Box>
    </TapRow>
  );
}, sameValue);

function Subtitle({ proxy, onTap }: { proxy: OutboundInfo; onTap: () => void }) {
  const t = useTranslations();
  const { pages, dialogs } = t;
  const { status } = pages.proxies;
  const state = OutboundInfoCard.rowState(proxy);
  const now = proxy.isGroup && OutboundInfoCard.groupNowDisplay(proxy, t);
  const isPinned = useWatch(activeProfileProvider, ({ value }) => !!value && KeepTopProfile.isPinned(value, proxy.tag));
  return (
    <>
      {proxy.insecureReason && <InsecureProxyBadge proxy={proxy} />}
      {proxy.needsUpgrade.length > 0 && <ServerUpgradeBadge proxy={proxy} />}
      {isPinned && (
        <Mark title={dialogs.proxyInfo.keepLoaded} onTap={onTap}>
          <PinIcon color="primary" />
        </Mark>
      )}
      {proxy.lastUse > 0 && <UsedBeforeMark lastUse={Number(proxy.lastUse)} onTap={onTap} />}
      <ProxyTypeLabel type={OutboundInfoCard.typeWithoutStatus(proxy)} trailing={now && ` (${now})`} />
      {(state === "connecting" || state === "registering") && (
        <Box component="span" sx={{ flex: "none", color: "primary.main" }}>
          · {status[state]}
        </Box>
      )}
    </>
  );
}

function UsedBeforeMark({ lastUse, onTap }: { lastUse: number; onTap: () => void }) {
  const t = useTranslations();
  const { usedBefore } = t.pages.proxies;
  // The browser loads its calendar for the first date that it formats, and the list must not wait for that.
  const time = useDeferredValue(lastUse, 0);
  return (
    <Mark title={time ? `${usedBefore} · ${DateTimeFormatter.format(new Date(time), t)}` : usedBefore} onTap={onTap}>
      <HistoryIcon />
    </Mark>
  );
}

/** The pointer has to reach it for its tooltip, so it passes a tap on to the row. */
function Mark({ title, onTap, children }: { title: string; onTap: () => void; children: ReactNode }) {
  return (
    <Tooltip title={title} disableInteractive>
      <Box role="img" onClick={onTap} sx={mark}>
        {children}
      </Box>
    </Tooltip>
  );
}

const mark = {
  flex: "none",
  position: "relative",
  display: "flex",
  alignItems: "center",
  mx: -0.375,
  px: 0.375,
  pointerEvents: "auto",
  cursor: "pointer",
  "& svg": { fontSize: 14 },
};
