import { keyframes } from "@emotion/react";
import LockIcon from "@mui/icons-material/LockOutlined";
import Box from "@mui/material/Box";
import { useEffect, useState } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { standard } from "../../../core/theme/motion.ts";

const shownFor = 2500;

/** Says why nothing happened, and shakes with every further try: `taps` counts them. */
export function LockedNotice({ taps }: { taps: number }) {
  const { builtinReadOnly } = useTranslations().pages.settings.routing.routeRule.rule;
  const [hiddenAfter, setHiddenAfter] = useState(0);
  useEffect(() => {
    const timer = setTimeout(() => setHiddenAfter(taps), shownFor);
    return () => clearTimeout(timer);
  }, [taps]);
  const isShown = taps > hiddenAfter;
  return (
    <Box
      role="status"
      sx={{
        position: "sticky",
        top: 64,
        zIndex: 1,
        display: "grid",
        gridTemplateRows: isShown ? "1fr" : "0fr",
        opacity: isShown ? 1 : 0,
        transition: `grid-template-rows 200ms ${standard}, opacity 200ms linear`,
      }}
    >
      <Box sx={{ minHeight: 0, overflow: "hidden" }}>
        {taps > 0 && (
          <Box
            key={taps}
            sx={{
              display: "flex",
              alignItems: "center",
              gap: 1,
              mt: 1,
              px: 1.5,
              py: 1.25,
              borderRadius: 3,
              bgcolor: "errorContainer",
              color: "onErrorContainer",
              typography: "bodyMedium",
              animation: `${shake} 400ms ease-out`,
            }}
          >
            <LockIcon fontSize="small" />
            {builtinReadOnly}
          </Box>
        )}
      </Box>
    </Box>
  );
}

const shake = keyframes({
  "17%": { transform: "translateX(-8px)" },
  "50%": { transform: "translateX(8px)" },
  "83%": { transform: "translateX(-4px)" },
});
