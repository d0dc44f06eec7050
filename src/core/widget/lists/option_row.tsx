import Checkbox from "@mui/material/Checkbox";
import ListItemButton from "@mui/material/ListItemButton";
import ListItemText from "@mui/material/ListItemText";
import Radio from "@mui/material/Radio";
import type { ReactNode } from "react";

interface Props {
  /** One of several, or any of them. */
  kind: "radio" | "checkbox";
  label: string;
  /** What there is to know about it. */
  detail?: string;
  checked: boolean;
  disabled?: boolean;
  picture?: ReactNode;
  /** At the end of the row, such as how many there are of it. */
  trailing?: ReactNode;
  autoFocus?: boolean;
  onClick: () => void;
}

/** Something to choose in a dialog. */
export function OptionRow({ kind, label, detail, checked, disabled, picture, trailing, autoFocus, onClick }: Props) {
  const Mark = kind === "radio" ? Radio : Checkbox;
  return (
    <ListItemButton
      role={kind}
      aria-checked={checked}
      disabled={disabled}
      autoFocus={autoFocus}
      onClick={onClick}
      sx={{ mx: -2, py: 0, gap: 1, borderRadius: 3 }}
    >
      <Mark checked={checked} inert edge="start" />
      {picture}
      <ListItemText primary={<bdi>{label}</bdi>} secondary={detail} />
      {trailing}
    </ListItemButton>
  );
}
