import BottomNavigation from "@mui/material/BottomNavigation";
import BottomNavigationAction from "@mui/material/BottomNavigationAction";
import Box from "@mui/material/Box";
import { type ReactNode, useState } from "react";
import { FocusScope } from "../../widget/focus/focus_scope.ts";
import { useFocusHop } from "../../widget/focus/use_focus_hop.ts";
import type { Breakpoints } from "./breakpoint.ts";

interface Destination {
  readonly label: string;
  readonly icon: ReactNode;
}

interface Props {
  layout: Breakpoints;
  destinations: readonly Destination[];
  current: number;
  onSelect: (index: number) => void;
  /** The focus scope of the shown page. */
  pageScope: FocusScope;
  /** The footer is shown at the bottom of the wide rail. */
  footer?: ReactNode;
  children: ReactNode;
}

/** Shows the page with the app's navigation: a bar below it on a phone, a rail beside it on wider screens. */
export function AppNavigation({ layout, destinations, current, onSelect, pageScope, footer, children }: Props) {
  const isMobile = layout === "mobile";
  const [navigationScope] = useState(() => new FocusScope());
  const frame = useFocusHop(isMobile ? "vertical" : "horizontal", pageScope, navigationScope);
  return (
    <Box ref={frame} sx={{ height: "100dvh", display: "flex", flexDirection: isMobile ? "column" : "row-reverse" }}>
      <Box ref={pageScope.ref} data-focus-scope sx={{ position: "relative", flex: 1, minWidth: 0, minHeight: 0 }}>
        {children}
      </Box>
      <Box ref={navigationScope.ref} data-focus-scope component="nav" sx={isMobile ? undefined : rail}>
        <BottomNavigation value={current} onChange={(_, index: number) => onSelect(index)} sx={styles[layout]}>
          {destinations.map(({ label, icon }, index) => (
            <BottomNavigationAction
              key={label}
              label={label}
              icon={icon}
              aria-current={index === current ? "page" : undefined}
            />
          ))}
        </BottomNavigation>
        {layout === "desktop" && footer}
      </Box>
    </Box>
  );
}

const rail = { display: "flex", flexDirection: "column", flex: "none", overflowY: "auto" };

const column = {
  flex: "1 0 auto",
  flexDirection: "column",
  justifyContent: "flex-start",
  pt: 3,
  pb: 1,
  gap: 1,
  bgcolor: "transparent",
  "&& > *": { flex: "none", maxWidth: "none" },
};

const styles = {
  mobile: { pb: "env(safe-area-inset-bottom)" },
  tablet: { ...column, width: 96 },
  desktop: {
    ...column,
    width: 220,
    px: 1.5,
    "&& > *": {
      flex: "none",
      flexDirection: "row",
      justifyContent: "flex-start",
      gap: 1.5,
      maxWidth: "none",
      height: 56,
      px: 2,
      borderRadius: 7,
      "&::before": { inset: 0, width: "auto", height: "auto", borderRadius: "inherit" },
      "& .MuiSvgIcon-root": { padding: 0, background: "none" },
      "& .MuiBottomNavigationAction-label": { fontSize: "0.875rem" },
      "&.Mui-selected": { bgcolor: "secondaryContainer" },
    },
  },
};
