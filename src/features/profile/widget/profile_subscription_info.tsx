import Box from "@mui/material/Box";
import LinearProgress from "@mui/material/LinearProgress";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { ByteFormatter } from "../../../core/utils/format/byte_formatter.ts";
import { remainingText } from "../model/remaining_text.ts";
import { SubscriptionInfo } from "../model/subscription_info.ts";

/** How much traffic is used, and how long the subscription still runs. */
export function ProfileSubscriptionInfo({ subInfo }: { subInfo: SubscriptionInfo }) {
  const t = useTranslations();
  const { upload, download, total } = subInfo;
  const used = upload + download;
  const label = t.components.subscriptionInfo.remainingTrafficSemanticLabel({
    consumed: ByteFormatter.sizeGB(used),
    total: ByteFormatter.sizeGB(total),
  });
  const remaining = remainingText(t, subInfo);
  return (
    <>
      <LinearProgress
        variant="determinate"
        value={SubscriptionInfo.ratio(subInfo) * 100}
        aria-label={label}
        aria-valuetext={label} // the name of the card around it takes in the bar's value, not its label
        sx={{ my: 1 }}
      />
      <Box sx={line}>
        <bdi dir="ltr" aria-hidden>
          {ByteFormatter.isInfinitSize(total) ? "∞ GiB" : ByteFormatter.sizeOf(used, total)}
        </bdi>
        <Box component="span" sx={{ color: remaining.isOver ? "error.main" : undefined }}>
          {remaining.text}
        </Box>
      </Box>
    </>
  );
}

const line = {
  display: "flex",
  flexWrap: "wrap",
  justifyContent: "space-between",
  columnGap: 2,
  typography: "bodySmall",
  color: "onSurfaceVariant",
};
