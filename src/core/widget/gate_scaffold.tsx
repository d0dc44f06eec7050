import Box from "@mui/material/Box";
import Typography from "@mui/material/Typography";
import { type ReactNode, useState } from "react";
import { color, tint } from "../theme/css_colors.ts";
import { FocusScope } from "./focus/focus_scope.ts";
import { useFocusHop } from "./focus/use_focus_hop.ts";
import { Logo } from "./logo.tsx";
import { useWindowSize } from "./window_size.ts";

interface Props {
  title: string;
  subtitle?: string;
  /** The button that leads on. */
  action?: ReactNode;
  children: ReactNode;
}

/** A page before the app itself: a greeting, and below or beside it what there is to do first. */
export function GateScaffold({ title, subtitle, action, children }: Props) {
  const { width, height } = useWindowSize();
  const isWide = width >= 720 && width > height;
  const [side] = useState(() => new FocusScope());
  const [main] = useState(() => new FocusScope());
  const frame = useFocusHop("horizontal", side, main);
  /** The button beside the rows isn't level with most of them. */
  const scope = ({ ref }: FocusScope) => (isWide && action ? { ref, "data-focus-scope": true } : {});
  return (
    <Box component="main" ref={frame} aria-label={title} sx={[page, isWide && besideEachOther]}>
      <Box {...scope(side)} sx={greeting}>
        <Box sx={emblem}>
          <Logo size="54%" />
        </Box>
        <Typography variant="headlineLarge" component="h1" sx={{ fontSize: "min(2rem, 10vw)" }}>
          {title}
        </Typography>
        {subtitle && <Typography color="textSecondary">{subtitle}</Typography>}
        {/* Where a remote control gets to first. */}
        {isWide && action && <Box sx={{ display: "grid", width: 280, pt: 3 }}>{action}</Box>}
      </Box>
      <Box {...scope(main)} sx={{ width: "100%", maxWidth: 560 }}>
        {children}
      </Box>
      {!isWide && action && <Box sx={footer}>{action}</Box>}
    </Box>
  );
}

const page = {
  height: "100%",
  overflowY: "auto",
  scrollPaddingBlock: "16px 104px", // what has the focus stays clear of the button
  display: "flex",
  flexDirection: "column",
  alignItems: "center",
  px: 2,
  pt: "env(safe-area-inset-top)",
  pb: "env(safe-area-inset-bottom)",
  "&::before, &::after": { content: '""', m: "auto" }, // a page that is higher than the screen begins at its top
};

const besideEachOther = {
  display: "grid",
  gridTemplateColumns: "repeat(2, minmax(0, 560px))",
  columnGap: 6,
  justifyContent: "center",
  alignContent: "safe center",
  "&::before, &::after": { content: "none" },
};

const greeting = {
  flex: "1 0 auto",
  display: "grid",
  alignContent: "center",
  justifyItems: "center",
  gap: 1,
  minHeight: "fit-content",
  maxHeight: 440,
  py: 2,
  textAlign: "center",
  textWrap: "balance",
  wordBreak: "keep-all", // Chinese and Japanese, too, wrap best at a blank
  overflowWrap: "anywhere",
};

const footer = {
  position: "sticky",
  bottom: 0,
  display: "grid",
  width: "100%",
  maxWidth: 560,
  py: 2,
  bgcolor: "background.default",
};

const ring = (width: number, share: number) =>
  `0 0 0 calc(${width} * var(--size)) ${tint(color.primaryContainer, share)}`;

/** Rings as around the button that connects. */
const emblem = {
  "--size": "clamp(64px, 13vh, 128px)",
  display: "grid",
  placeItems: "center",
  width: "var(--size)",
  height: "var(--size)",
  m: "calc(0.45 * var(--size))",
  borderRadius: "50%",
  bgcolor: "primaryContainer",
  color: "onPrimaryContainer",
  boxShadow: `${ring(0.18, 50)}, ${ring(0.36, 25)}`,
  "@media (max-width: 719px) and (max-height: 520px)": { display: "none" }, // a touch keyboard needs the room
};
