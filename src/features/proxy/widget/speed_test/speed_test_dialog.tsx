import DownloadIcon from "@mui/icons-material/ArrowDownwardRounded";
import UploadIcon from "@mui/icons-material/ArrowUpwardRounded";
import CheckIcon from "@mui/icons-material/CheckRounded";
import ClearIcon from "@mui/icons-material/CleaningServicesRounded";
import SpeedIcon from "@mui/icons-material/SpeedRounded";
import BothIcon from "@mui/icons-material/SwapVertRounded";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import Typography from "@mui/material/Typography";
import { useState } from "react";
import { useTranslations } from "../../../../core/localization/use_translations.ts";
import type { Close } from "../../../../core/router/overlays.ts";
import { useContainer, useWatch } from "../../../../core/state/react.tsx";
import { ChipChoice } from "../../../../core/widget/inputs/chip_choice.tsx";
import { AlertDialog } from "../../../../core/widget/sheets/alert_dialog.tsx";
import { speedTestDirections } from "../../../../singbox/model/speed_test_direction.ts";
import { serviceRunningProvider } from "../../../connection/notifier/service_running.ts";
import { ConfigOptions } from "../../../settings/data/config_options.ts";
import { extentOf, type SpeedTestPlan } from "../../model/speed_test_plan.ts";
import { proxiesOverviewNotifierProvider } from "../../notifier/proxies_overview_notifier.ts";

/** The proxies that the caller shows, or those that the user has picked there. */
export type SpeedTestTarget = "shown" | "chosen";

export interface SpeedTestProps {
  /** How many proxies the caller shows, where it shows any. */
  count?: number | undefined;
  /** How many of them are picked. All of the picked or the shown ones are then tested. */
  chosenCount?: number;
  /** Whether tests follow; otherwise the dialog only keeps the options. */
  start: boolean;
}

const directionIcons = { download: <DownloadIcon />, upload: <UploadIcon />, both: <BothIcon /> };
const heavy = 500;

export default function SpeedTestDialog(props: SpeedTestProps & { close: Close<SpeedTestTarget> }) {
  const { count, chosenCount, start, close } = props;
  const { common, pages } = useTranslations();
  const texts = pages.proxies.speedTest;
  const { megabytes } = pages.settings.general;
  const app = useContainer();
  const [plan, setPlan] = useState<SpeedTestPlan>(() => ({
    direction: app.read(ConfigOptions.speedTestDirection),
    size: app.read(ConfigOptions.uploadTestSize),
    limit: app.read(ConfigOptions.uploadTestLimit),
  }));
  const [target, setTarget] = useState<SpeedTestTarget>("shown");
  const { direction, size, limit } = plan;
  const offersLimit = chosenCount === undefined;
  const available = target === "chosen" ? chosenCount : count;
  const extent = extentOf(offersLimit ? plan : { ...plan, limit: 0 }, available);
  const limits = ascending([5, 10, 20, 50, limit]).filter((n) => n > 0 && (available === undefined || n < available));

  const confirm = async () => {
    await app.read(ConfigOptions.speedTestDirection.notifier).update(direction);
    await app.read(ConfigOptions.uploadTestSize.notifier).update(size);
    if (offersLimit) await app.read(ConfigOptions.uploadTestLimit.notifier).update(limit);
    close(target);
  };
  return (
    <AlertDialog
      icon={<SpeedIcon />}
      title={texts.title}
      actions={
        <>
          <Button onClick={() => close()}>{common.cancel}</Button>
          <Button variant="contained" autoFocus onClick={confirm}>
            {start ? texts.start : texts.save}
          </Button>
        </>
      }
    >
      <Box sx={{ display: "grid", gap: 2, width: 420, maxWidth: "100%" }}>
        <ChipChoice
          title={texts.what}
          options={speedTestDirections}
          selected={direction}
          label={(option) => texts[option]}
          icon={(option) => directionIcons[option]}
          onPick={(picked) => setPlan({ ...plan, direction: picked })}
        />
        {!offersLimit && (
          <ChipChoice
            title={texts.which}
            options={["shown", "chosen"] as const}
            selected={target}
            label={(option) => texts[option]({ n: (option === "shown" ? count : chosenCount) ?? 0 })}
            isDisabled={(option) => option === "chosen" && chosenCount === 0}
            onPick={setTarget}
          />
        )}
        <ChipChoice
          title={`${texts.amount} · ${texts.amountHint}`}
          options={ascending([1, 5, 10, 50, size])}
          selected={size}
          label={(n) => megabytes({ n })}
          onPick={(picked) => setPlan({ ...plan, size: picked })}
        />
        {offersLimit && limits.length > 0 && (
          <ChipChoice
            title={`${texts.proxies} · ${texts.proxiesHint}`}
            options={[...limits, 0]}
            selected={extent.isLimited ? limit : 0}
            label={(n) => (n === 0 ? `${texts.all} ${available ?? ""}`.trim() : String(n))}
            onPick={(picked) => setPlan({ ...plan, limit: picked })}
          />
        )}
        <Extent plan={plan} extent={extent} />
        <ClearButton />
      </Box>
    </AlertDialog>
  );
}

const ascending = (numbers: readonly number[]) => [...new Set(numbers)].toSorted((a, b) => a - b);

/** How much data the tests take, so that nobody uses up a plan by accident. */
function Extent({ plan: { direction, size }, extent }: { plan: SpeedTestPlan; extent: ReturnType<typeof extentOf> }) {
  const texts = useTranslations().pages.proxies.speedTest;
  const { isLimited, tested, megabytes } = extent;
  const tone = megabytes >= heavy ? "warning" : "secondary";
  const amount = megabytes > 1023 ? `${(megabytes / 1024).toFixed(1)} GB` : `${megabytes} MB`;
  const description =
    tested === undefined
      ? texts.throughEach({ n: size })
      : texts[isLimited ? "through" : "throughAll"]({ n: size, count: tested });
  return (
    <Box
      sx={{
        p: 2,
        borderRadius: 4,
        bgcolor: `${tone}Container`,
        color: `on${tone === "warning" ? "Warning" : "Secondary"}Container`,
      }}
    >
      <Typography variant="headlineSmall" dir="ltr" sx={{ textAlign: "start", fontVariantNumeric: "tabular-nums" }}>
        ≈ {amount}
      </Typography>
      <Typography variant="bodyMedium">
        {description}
        {direction === "both" && `, ${texts.bothWays}`}
      </Typography>
    </Box>
  );
}

function ClearButton() {
  const texts = useTranslations().pages.proxies.speedTest;
  const app = useContainer();
  const isRunning = useWatch(serviceRunningProvider);
  const [isCleared, setCleared] = useState(false);
  const clear = async () => setCleared(await app.read(proxiesOverviewNotifierProvider.notifier).clearSpeedTests());
  return (
    <Button
      color="error"
      disabled={isCleared || !isRunning}
      startIcon={isCleared ? <CheckIcon /> : <ClearIcon />}
      onClick={clear}
      sx={{ justifySelf: "end" }}
    >
      {isCleared ? texts.cleared : texts.clear}
    </Button>
  );
}
