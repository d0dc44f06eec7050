import CheckIcon from "@mui/icons-material/CheckRounded";
import Divider from "@mui/material/Divider";
import ListItemIcon from "@mui/material/ListItemIcon";
import ListItemText from "@mui/material/ListItemText";
import Menu from "@mui/material/Menu";
import MenuItem from "@mui/material/MenuItem";
import { Fragment, type ReactNode, useRef, useState } from "react";
import { useBack } from "../focus/back.ts";

export interface AdaptiveMenuItem {
  readonly title: string;
  readonly subtitle?: string;
  readonly icon?: ReactNode;
  readonly trailing?: ReactNode;
  /** For one of several choices: whether it is the current one. */
  readonly isSelected?: boolean;
  /** For what is turned on and off. */
  readonly isChecked?: boolean;
  readonly disabled?: boolean;
  readonly dividerAfter?: boolean;
  readonly onTap: () => void;
}

interface Props {
  items: readonly AdaptiveMenuItem[];
  /** Draws what opens the menu, which appears beside it. */
  builder: (toggle: () => void, isOpen: boolean) => ReactNode;
}

export function AdaptiveMenu({ items, builder }: Props) {
  const anchor = useRef<HTMLSpanElement>(null);
  const [isOpen, setOpen] = useState(false);
  const close = () => setOpen(false);
  useBack(close, isOpen);
  return (
    <>
      <span ref={anchor} style={{ display: "inline-flex" }}>
        {builder(() => setOpen(!isOpen), isOpen)}
      </span>
      <Menu anchorEl={() => anchor.current as HTMLElement} open={isOpen} onClose={close}>
        {items.map((item) => (
          <Fragment key={item.title}>
            <Entry
              {...item}
              onTap={() => {
                if (!isOpen) return; // the second of two quick taps, while the menu fades
                close();
                item.onTap();
              }}
            />
            {item.dividerAfter && <Divider component="li" sx={{ my: 0.5 }} />}
          </Fragment>
        ))}
      </Menu>
    </>
  );
}

/** The tick stands in the place of the icon, or at the end where there is an icon. */
function Entry({ title, subtitle, icon, trailing, isSelected, isChecked, disabled, onTap }: AdaptiveMenuItem) {
  const role = isSelected !== undefined ? "menuitemradio" : isChecked !== undefined ? "menuitemcheckbox" : "menuitem";
  const isTicked = isSelected ?? isChecked;
  const tick = isTicked !== undefined && <CheckIcon fontSize="small" visibility={isTicked ? undefined : "hidden"} />;
  const [start, end] = icon ? [icon, trailing ?? tick] : [tick, trailing];
  return (
    <MenuItem role={role} aria-checked={isTicked} disabled={disabled} onClick={onTap}>
      {start && <ListItemIcon>{start}</ListItemIcon>}
      <ListItemText primary={title} secondary={subtitle} sx={{ maxWidth: 260, mr: end ? 2 : 0 }} />
      {end}
    </MenuItem>
  );
}
