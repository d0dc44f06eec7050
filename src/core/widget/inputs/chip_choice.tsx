import Box from "@mui/material/Box";
import Chip from "@mui/material/Chip";
import Typography from "@mui/material/Typography";
import { type ReactElement, useId } from "react";

interface Props<T> {
  title: string;
  options: readonly T[];
  selected: T;
  label: (option: T) => string;
  icon?: (option: T) => ReactElement;
  isDisabled?: (option: T) => boolean;
  onPick: (option: T) => void;
}

/** One of a few short options, all in sight. */
export function ChipChoice<T>({ title, options, selected, label, icon, isDisabled, onPick }: Props<T>) {
  const id = useId();
  return (
    <div>
      <Typography id={id} variant="labelLarge" sx={{ mb: 1 }}>
        {title}
      </Typography>
      <Box role="radiogroup" aria-labelledby={id} sx={{ display: "flex", flexWrap: "wrap", gap: 1 }}>
        {options.map((option) => (
          <Chip
            key={String(option)}
            role="radio"
            aria-checked={option === selected}
            variant={option === selected ? "filled" : "outlined"}
            label={label(option)}
            icon={icon?.(option)}
            disabled={isDisabled?.(option)}
            onClick={() => onPick(option)}
          />
        ))}
      </Box>
    </div>
  );
}
