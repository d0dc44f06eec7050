import Divider from "@mui/material/Divider";
import ListItemIcon from "@mui/material/ListItemIcon";
import ListItemText from "@mui/material/ListItemText";
import Menu from "@mui/material/Menu";
import MenuItem from "@mui/material/MenuItem";
import { Fragment, type ReactNode, useRef, useState } from "react";
import { useBack } from "./back.ts";

export interface AdaptiveMenuItem {
  readonly title: string;
  readonly subtitle?: string;
  readonly icon?: ReactNode;
  readonly trailing?: ReactNode;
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
        {items.map(({ title, subtitle, icon, trailing, dividerAfter, onTap }) => (
          <Fragment key={title}>
            <MenuItem
              onClick={() => {
                if (!isOpen) return; // the second of two quick taps, while the menu fades
                close();
                onTap();
              }}
            >
              {icon && <ListItemIcon>{icon}</ListItemIcon>}
              <ListItemText primary={title} secondary={subtitle} sx={{ maxWidth: 260, mr: trailing ? 2 : 0 }} />
              {trailing}
            </MenuItem>
            {dividerAfter && <Divider component="li" sx={{ my: 0.5 }} />}
          </Fragment>
        ))}
      </Menu>
    </>
  );
}
