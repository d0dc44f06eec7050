/*
 * Shows the dialog for sharing a link, an encrypted text, a profile or a proxy. It starts loading
 * the text once it is mounted and passes the state of that on to `StealthShare`, which is rendered
 * from the beginning. A link can also be sent to another device, but only after it has been loaded
 * and if it isn't empty.
 */
import CloseIcon from "@mui/icons-material/CloseRounded";
import Box from "@mui/material/Box";
import IconButton from "@mui/material/IconButton";
import Typography from "@mui/material/Typography";
import { useEffect, useState } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { appLogger } from "../../../core/logger/logger.ts";
import type { Close } from "../../../core/router/overlays.ts";
import { AlertDialog } from "../../../core/widget/sheets/alert_dialog.tsx";
import { SendToDevice } from "./send_to_device.tsx";
import { StealthShare } from "./stealth_share.tsx";

const logger = appLogger("ShareProfileDialog");

/**
 * What the dialog needs to know at once; the text itself is read only when the dialog calls
 * `load`.
 */
export interface Shared {
  /** An encrypted text is passed on as it is: its provider lets nobody read or change it. */
  readonly kind: "link" | "encrypted" | "profile" | "proxy";
  /** Of the profile or the proxy. */
  readonly name: string;
  /**
   * Has to stay the same function between renders, because the effect runs again for each new one.
   */
  readonly load: () => Promise<string>;
}

/** Shares a subscription's link or a configuration, disguised and encrypted as the user likes. */
export default function ShareProfileDialog({ shared, close }: { shared: Shared; close: Close<void> }) {
  const { kind, name, load } = shared;
  const { common, pages } = useTranslations();
  // `undefined` means still loading, `null` that loading has failed.
  const [source, setSource] = useState<string | null>();
  useEffect(() => {
    // If `load` changes, the former text stays until the new one is there.
    load().then(setSource, (error) => {
      logger.warning("failed to read what to share", error);
      setSource(null);
    });
  }, [load]);
  return (
    <AlertDialog
      isWide
      title={
        <Box sx={{ display: "flex", alignItems: "start", gap: 1 }}>
          <Box sx={{ flexGrow: 1, minWidth: 0 }}>
            <Typography variant="labelLarge" color="textSecondary">
              {kind === "proxy" ? pages.proxies.single.shareTitle : pages.profiles.share.title}
            </Typography>
            <Typography variant="titleLarge" noWrap dir="auto" sx={{ textAlign: "left" }}>
              {name}
            </Typography>
          </Box>
          <IconButton aria-label={common.close} onClick={() => close()} sx={{ mt: -1, mr: -1.5 }}>
            <CloseIcon />
          </IconButton>
        </Box>
      }
    >
      <StealthShare kind={kind} name={name} source={source} />
      {kind === "link" && source && <SendToDevice link={source} />}
    </AlertDialog>
  );
}
