import Box from "@mui/material/Box";
import ButtonBase from "@mui/material/ButtonBase";
import { useTheme } from "@mui/material/styles";
import type { ReactNode } from "react";
import type { ConnectionLook } from "../../model/connection_look.ts";
import { EclipseButtonPainter } from "./eclipse_button_painter.ts";
import { EclipseFace } from "./eclipse_face.tsx";
import { HoldRing } from "./hold_ring.tsx";
import { useHold } from "./use_hold.ts";

interface Props extends ConnectionLook {
  hint: string | undefined;
  /** None while the button can't be pressed. */
  onTap: (() => void) | undefined;
  /** Given when it takes a hold to do what a tap does otherwise. */
  onHold: (() => void) | undefined;
  /** What the badge of an error tells when it is tapped. */
  details: { readonly label: string; readonly onOpen: () => void } | undefined;
  /** In place of the logo. */
  mark?: ReactNode;
  /** Badges on its rim. */
  children?: ReactNode;
}

/** The round button at the heart of the app. It is a picture, and so is placed by `style`, which is never mirrored. */
export function EclipseButton(props: Props) {
  const { look, accent, statusLine, hint, onTap, onHold, details, mark, children } = props;
  const { isHeld, handlers } = useHold(onTap, onHold);
  const isDark = useTheme().palette.mode === "dark";
  return (
    <Box sx={frame}>
      <ButtonBase
        data-first-focus
        aria-label={statusLine}
        aria-description={hint}
        aria-disabled={!onTap}
        disableRipple={!onTap}
        {...handlers}
        sx={disc}
        style={{
          boxShadow: `0 3px 12px rgb(0 0 0 / ${isDark ? 0.45 : 0.18}), ${gloss}`,
          touchAction: onHold ? "none" : "manipulation",
        }}
      >
        {mark && (
          <Box sx={markBox} style={{ color: accent }}>
            {mark}
          </Box>
        )}
      </ButtonBase>
      <EclipseFace look={look} accent={accent} showLogo={!mark} />
      {onHold && <HoldRing isHeld={isHeld} />}
      {details && (
        <ButtonBase
          aria-label={details.label}
          onClick={details.onOpen}
          sx={errorBadge}
          style={EclipseButtonPainter.errorBadgeRect}
        />
      )}
      {children}
    </Box>
  );
}

const frame = {
  "--size": "clamp(120px, 18.5vh, 180px)",
  position: "relative",
  isolation: "isolate",
  width: "var(--size)",
  height: "var(--size)",
  m: "calc(var(--size) * 0.24)",
};
const disc = {
  width: 1,
  height: 1,
  borderRadius: "50%",
  background: "radial-gradient(closest-side, #fff 80%, #ededed)",
  color: "rgb(0 0 0 / 0.6)", // of the ripple, and of the shade under a mouse
  // On a television it has the focus most of the time, and should be white there too.
  "&.Mui-focusVisible": { outlineOffset: 6, "&::before": { opacity: 0 } },
};
const gloss = "inset 2px 2px 3px rgb(255 255 255 / 0.8), inset -4px -4px 8px rgb(0 0 0 / 0.045)";

const markBox = { width: "52%", transition: "color 450ms", "& > svg": { display: "block" } };

const errorBadge = {
  position: "absolute",
  borderRadius: "50%",
  "&::after": { content: '""', position: "absolute", inset: "calc(50% - 24px)" }, // 48 for the finger
};
