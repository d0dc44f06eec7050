import UpdateIcon from "@mui/icons-material/UpdateRounded";
import Box from "@mui/material/Box";
import Tooltip from "@mui/material/Tooltip";
import { useEffect, useReducer } from "react";
import type { Translations } from "../../../../core/localization/translations.ts";
import { useTranslations } from "../../../../core/localization/use_translations.ts";
import { appSeen } from "../../../../core/widget/motion/ambient_motion.ts";
import { useSubject } from "../../../../core/widget/use_subject.ts";

export function ProfileUpdatedAgo({ lastUpdate }: { lastUpdate: Date }) {
  const [, drawAgain] = useReducer((turn: number) => turn + 1, 0);
  const isSeen = useSubject(appSeen);
  useEffect(() => {
    if (!isSeen) return;
    const timer = setInterval(drawAgain, 60_000); // a tablet may show the list all day
    return () => clearInterval(timer);
  }, [isSeen]);
  const { short, long } = updatedAgo(useTranslations(), lastUpdate);
  return (
    <Tooltip title={long}>
      <Box
        component="span"
        sx={{
          flex: "none",
          display: "flex",
          alignItems: "center",
          gap: 0.25,
          color: "onSurfaceVariant",
          typography: "labelSmall",
        }}
      >
        <UpdateIcon sx={{ fontSize: 14 }} />
        {short}
      </Box>
    </Tooltip>
  );
}

/** In the largest unit that has passed at least once. */
export function updatedAgo({ components }: Translations, lastUpdate: Date): { short: string; long: string } {
  const texts = components.subscriptionInfo;
  const minutes = Math.trunc((Date.now() - lastUpdate.getTime()) / 60_000);
  const hours = Math.trunc(minutes / 60);
  const days = Math.trunc(hours / 24);
  if (days > 0) return { short: texts.updatedShort.days({ n: days }), long: texts.updatedDaysAgo({ n: days }) };
  if (hours > 0) return { short: texts.updatedShort.hours({ n: hours }), long: texts.updatedHoursAgo({ n: hours }) };
  if (minutes > 0) {
    return { short: texts.updatedShort.minutes({ n: minutes }), long: texts.updatedMinutesAgo({ n: minutes }) };
  }
  return { short: texts.updatedShort.now, long: texts.updatedJustNow };
}
