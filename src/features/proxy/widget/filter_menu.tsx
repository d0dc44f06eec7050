import Divider from "@mui/material/Divider";
import ListItemButton from "@mui/material/ListItemButton";
import ListItemIcon from "@mui/material/ListItemIcon";
import ListItemText from "@mui/material/ListItemText";
import Typography from "@mui/material/Typography";
import { Fragment, type ReactNode } from "react";
import { toggled } from "../../../core/utils/toggled.ts";
import { OptionRow } from "../../../core/widget/lists/option_row.tsx";

interface FilterEntry {
  readonly value: string;
  readonly label: string;
  readonly picture?: ReactNode;
  /** Of the proxies that have this value. */
  readonly count?: number | undefined;
}

interface FilterGroup {
  readonly title?: string;
  readonly entries: readonly FilterEntry[];
  readonly chosen: ReadonlySet<string>;
  readonly onChange: (chosen: ReadonlySet<string>) => void;
}

interface Props {
  search?: ReactNode;
  /** What stands for no choice at all. */
  any: { readonly icon: ReactNode; readonly label: string; readonly onChoose: () => void };
  groups: readonly FilterGroup[];
  close: () => void;
}

/** The content of a `DropDown` that lets proxies through which have one of the ticked values. */
export function FilterMenu({ search, any, groups, close }: Props) {
  const isAny = groups.every(({ chosen }) => chosen.size === 0);
  return (
    <>
      {search}
      <ListItemButton
        aria-pressed={isAny}
        onClick={() => {
          any.onChoose();
          close();
        }}
        sx={{ mx: -2, minHeight: 48, py: 0, borderRadius: 3, color: isAny ? "primary.main" : undefined }}
      >
        <ListItemIcon sx={{ color: "inherit" }}>{any.icon}</ListItemIcon>
        <ListItemText primary={any.label} />
      </ListItemButton>
      {groups.map(({ title, entries, chosen, onChange }, index) => (
        <Fragment key={title ?? index}>
          <Divider sx={{ my: 0.5 }} />
          {title && (
            <Typography variant="titleSmall" component="h3" color="primary" sx={{ pt: 1 }}>
              {title}
            </Typography>
          )}
          {entries.map(({ value, label, picture, count }) => (
            <OptionRow
              key={value}
              kind="checkbox"
              label={label}
              picture={picture}
              trailing={
                <Typography variant="bodyMedium" color="textSecondary" sx={{ fontVariantNumeric: "tabular-nums" }}>
                  {count}
                </Typography>
              }
              checked={chosen.has(value)}
              onClick={() => onChange(toggled(chosen, value))}
            />
          ))}
        </Fragment>
      ))}
    </>
  );
}
