/*
 * Draws a popup menu from a description that its opener hands over: an anchor element, an optional
 * header and groups of items. The parent owns whether it is open, by passing `menu` or undefined,
 * while the component keeps the last description for as long as the menu takes to close. A pick
 * closes the menu through `onClose` and only then runs the item's own action.
 */
import Divider from "@mui/material/Divider";
import ListItemIcon from "@mui/material/ListItemIcon";
import ListSubheader from "@mui/material/ListSubheader";
import Menu from "@mui/material/Menu";
import MenuItem from "@mui/material/MenuItem";
import { Fragment, type ReactNode, useState } from "react";
import { flushSync } from "react-dom";
import { useBack } from "../../../core/widget/focus/back.ts";

interface EditorMenuItem {
  /**
   * Also the React key, so it must be unique within its group, and the first name of a group must
   * differ from those of the other groups.
   */
  readonly name: string;
  readonly icon?: ReactNode;
  readonly isCode?: boolean;
  /**
   * Undefined makes a plain item, while false makes a radio item that isn't chosen.
   */
  readonly isSelected?: boolean;
  readonly onPick: () => void;
}

export interface OpenMenu {
  readonly anchor: HTMLElement;
  readonly header?: ReactNode;
  readonly groups: readonly (readonly EditorMenuItem[])[];
}

/** One menu serves the whole editor: one in each of its rows would make them slow. */
export function EditorMenu({ menu, onClose }: { menu: OpenMenu | undefined; onClose: () => void }) {
  useBack(onClose, !!menu);
  const [shown, setShown] = useState(menu); // until it has faded out
  // Setting state while rendering makes React start over with the new menu, and the comparison
  // keeps that from looping.
  if (menu && menu !== shown) setShown(menu);
  if (!shown) return null;
  const groups = shown.groups.filter((group) => group.length > 0);
  return (
    <Menu open={!!menu} anchorEl={shown.anchor} onClose={onClose} dir="ltr">
      {shown.header && (
        <ListSubheader disableSticky sx={{ display: "flex", alignItems: "center", gap: 1, bgcolor: "transparent" }}>
          {shown.header}
        </ListSubheader>
      )}
      {groups.map((group, index) => (
        <Fragment key={group[0]?.name}>
          {index > 0 && <Divider component="li" sx={{ my: 0.5 }} />}
          {group.map(({ name, icon, isCode, isSelected, onPick }) => (
            <MenuItem
              key={name}
              role={isSelected === undefined ? "menuitem" : "menuitemradio"}
              aria-checked={isSelected}
              selected={isSelected}
              onClick={() => {
                flushSync(onClose); // gives the focus back first: what is picked may take it
                onPick();
              }}
              sx={isCode ? { fontFamily: "monospace" } : undefined}
            >
              {icon && <ListItemIcon>{icon}</ListItemIcon>}
              {name || "\u00a0"}
            </MenuItem>
          ))}
        </Fragment>
      ))}
    </Menu>
  );
}
