import ArrowDropDownIcon from "@mui/icons-material/ArrowDropDownRounded";
import Box from "@mui/material/Box";
import Chip from "@mui/material/Chip";
import { AdaptiveMenu } from "../sheets/adaptive_menu.tsx";

interface Props<T> {
  label: string;
  value: T;
  choices: readonly T[];
  nameOf: (choice: T) => string;
  onPick: (choice: T) => void;
}

/** A choice that shows what is chosen, and opens to the others. */
export function DropdownChip<T>({ label, value, choices, nameOf, onPick }: Props<T>) {
  const items = choices.map((choice) => ({
    title: nameOf(choice),
    isSelected: choice === value,
    onTap: () => onPick(choice),
  }));
  return (
    <AdaptiveMenu
      items={items}
      builder={(toggle, isOpen) => (
        <Chip
          onClick={toggle}
          aria-haspopup="menu"
          aria-expanded={isOpen}
          label={
            <Box sx={{ display: "flex", flexWrap: "wrap", alignItems: "center", columnGap: "5px", mr: -1 }}>
              {label}
              <Box component="bdi" sx={{ color: "onSurface" }}>
                {nameOf(value)}
              </Box>
              <ArrowDropDownIcon fontSize="small" />
            </Box>
          }
        />
      )}
    />
  );
}
