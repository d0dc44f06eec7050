import Link from "@mui/material/Link";
import type { ReactNode } from "react";
import { useContainer } from "../../state/react.tsx";
import { uriUtilsProvider } from "../../utils/device/uri_utils.ts";
import { KeyboardConst } from "../focus/keyboard_const.ts";

/** Words in a text that open a page in another app. */
export function OutsideLink({ uri, children }: { uri: string; children: ReactNode }) {
  const app = useContainer();
  const open = () => app.read(uriUtilsProvider).tryLaunch(uri);
  // Without an address of its own it can't lead the app itself away.
  return (
    <Link
      role="link"
      tabIndex={0}
      onClick={open}
      onKeyDown={(event) => {
        if (!(KeyboardConst.activate as readonly string[]).includes(event.key)) return;
        event.preventDefault();
        open();
      }}
      sx={{ cursor: "pointer", fontWeight: 500 }}
    >
      {children}
    </Link>
  );
}
