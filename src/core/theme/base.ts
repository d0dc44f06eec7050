import type { Components, Theme } from "@mui/material/styles";
import { color, colorFade, surface } from "./css_colors.ts";
import { still } from "./motion.ts";
import { typeRoles } from "./typography.ts";

/** What everything else stands on. */
export const base: Components<Theme> = {
  MuiCssBaseline: {
    styleOverrides: {
      body: { ...surface(color.page), overscrollBehavior: "none", userSelect: "none" },
      "input, textarea, [data-selectable]": { userSelect: "text" },
      "[dir=rtl] [data-directed]": { transform: "scaleX(-1)" }, // icons that point or read in a direction
      // What holds the focus for a button (see `FocusKeeper`) shows the ring, on the button while that is there.
      "[data-holds-focus]": { outline: "none" },
      "[data-holds-focus]:focus-visible:not(:has(> [data-awaits-focus])), :focus-visible > [data-awaits-focus]": {
        outline: `3px solid ${color.primary}`,
        outlineOffset: 2,
      },
      ...colorFade,
      "@media (prefers-reduced-motion: reduce)": still,
    },
  },

  /** The state layer and the ripple of everything that can be pressed. */
  MuiButtonBase: {
    styleOverrides: {
      root: {
        "&::before": {
          content: '""',
          position: "absolute",
          inset: 0,
          borderRadius: "inherit",
          backgroundColor: "currentColor",
          opacity: 0,
          pointerEvents: "none",
          transition: "opacity 150ms linear",
        },
        "@media (hover: hover)": { "&:hover::before": { opacity: 0.08 } },
        "&.Mui-focusVisible::before": { opacity: 0.1 },
        "& .MuiTouchRipple-root": { opacity: 0.4 },
        "& .MuiTouchRipple-ripplePulsate": { display: "none" }, // the ring shows the focus
      },
    },
  },

  /** A heading says its level with `component`. */
  MuiTypography: { defaultProps: { variantMapping: Object.fromEntries(typeRoles.map((role) => [role, "p"])) } },

  /** In pixels: the user's text size is for text. */
  MuiSvgIcon: {
    styleOverrides: {
      root: {
        variants: [
          { props: { fontSize: "medium" }, style: { fontSize: 24 } },
          { props: { fontSize: "small" }, style: { fontSize: 20 } },
        ],
      },
    },
  },
};
