import Box from "@mui/material/Box";
import type { ReactNode } from "react";
import { OptionRow } from "./option_row.tsx";

interface Props<T> {
  options: readonly T[];
  selected: T;
  label: (option: T) => string;
  picture?: (option: T) => ReactNode;
  onPick: (option: T) => void;
}

/** One of several options; the view opens at the selected one. */
export function RadioList<T>({ options, selected, label, picture, onPick }: Props<T>) {
  return (
    <Box role="radiogroup">
      {options.map((option) => (
        <OptionRow
          key={String(option)}
          kind="radio"
          label={label(option)}
          picture={picture?.(option)}
          checked={option === selected}
          autoFocus={option === selected}
          onClick={() => onPick(option)}
        />
      ))}
    </Box>
  );
}
