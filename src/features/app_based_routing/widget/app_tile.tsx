import Checkbox from "@mui/material/Checkbox";
import ListItemButton from "@mui/material/ListItemButton";
import ListItemText from "@mui/material/ListItemText";
import { memo, type ReactNode } from "react";
import { color, surface } from "../../../core/theme/css_colors.ts";
import { AppIcon } from "./app_icon.tsx";
import { PackageName } from "./package_name.tsx";

interface Props {
  packageName: string;
  name: string;
  /** Stands after the name. */
  mark?: ReactNode;
  /** The package name when left out. */
  detail?: ReactNode;
  /** Null where it is left to the automatic selection. */
  checked: boolean | null;
  /** The corners of the list are round. */
  isFirst: boolean;
  isLast: boolean;
  onTap: (packageName: string) => void;
}

/** An app that can be selected. With the same props it isn't drawn again: searches and taps change few of many. */
export const AppTile = memo(function AppTile(props: Props) {
  const { packageName, name, mark, detail, checked, isFirst, isLast, onTap } = props;
  return (
    <ListItemButton
      role="checkbox"
      aria-checked={checked ?? "mixed"}
      onClick={() => onTap(packageName)}
      sx={{
        "&&": surface(color.card), // also below the pointer
        minHeight: 72,
        py: 0.5,
        borderRadius: `${isFirst ? "20px 20px" : "4px 4px"} ${isLast ? "20px 20px" : "4px 4px"}`,
      }}
    >
      <AppIcon packageName={packageName} size={48} />
      <ListItemText
        primary={
          <>
            {name === packageName ? <PackageName>{name}</PackageName> : <bdi>{name}</bdi>}
            {mark}
          </>
        }
        secondary={detail ?? <PackageName>{packageName}</PackageName>}
        sx={{ overflowWrap: "anywhere" }}
      />
      <Checkbox edge="end" checked={checked === true} indeterminate={checked === null} inert />
    </ListItemButton>
  );
});
