/*
 * Joins a wide main button with a small arrow button at its right edge. Pressing the main part
 * runs `onPressed` at once, while the arrow toggles a drop-down that holds whatever `menu` builds.
 * The menu gets the function that closes it, and decides itself when to call it.
 */
import FilterIcon from "@mui/icons-material/FilterAltRounded";
import ExpandIcon from "@mui/icons-material/KeyboardArrowDownRounded";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import IconButton from "@mui/material/IconButton";
import Tooltip from "@mui/material/Tooltip";
import type { ReactNode } from "react";
import { DropDown } from "../../../core/widget/sheets/drop_down.tsx";

interface Props {
  tooltip: string;
  onPressed: () => void;
  /** What the menu holds. */
  menu: (close: () => void) => ReactNode;
  children: ReactNode;
}

/** Does what it says, and has a menu at its end in which to change that. */
export function KeepButton({ tooltip, onPressed, menu, children }: Props) {
  // The arrow lies over the main button as its sibling, because buttons can't be nested in HTML.
  // The main button's right padding keeps its label clear of the arrow.
  return (
    <DropDown
      builder={(toggle, isOpen) => (
        <Box sx={{ position: "relative", display: "grid", flexGrow: 1 }}>
          <Button variant="contained" startIcon={<FilterIcon />} onClick={onPressed} sx={{ minHeight: 48, pr: 7 }}>
            {children}
          </Button>
          <Box sx={{ position: "absolute", right: 0, insetBlock: 0, display: "grid", alignItems: "center" }}>
            <Tooltip title={tooltip}>
              <IconButton aria-expanded={isOpen} onClick={toggle} sx={{ color: "onPrimary" }}>
                <ExpandIcon />
              </IconButton>
            </Tooltip>
          </Box>
        </Box>
      )}
    >
      {menu}
    </DropDown>
  );
}
