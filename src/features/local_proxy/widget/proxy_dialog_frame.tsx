import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import type { ReactNode } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { AlertDialog } from "../../../core/widget/sheets/alert_dialog.tsx";
import { CopyLinkButton, type ProxyLinks } from "./copy_link_button.tsx";

interface Props {
  /** Switches between the devices, where there is a choice. */
  header: ReactNode;
  links: ProxyLinks | undefined;
  showsCopy?: boolean;
  footer?: ReactNode;
  close: () => void;
  children: ReactNode;
}

export function ProxyDialogFrame({ header, links, showsCopy = true, footer, close, children }: Props) {
  const { common } = useTranslations();
  return (
    <AlertDialog
      actions={
        <>
          {showsCopy && <CopyLinkButton links={links} />}
          <Box sx={{ flexGrow: 1 }} />
          <Button onClick={close}>{common.close}</Button>
        </>
      }
    >
      <Box sx={{ display: "grid", gap: 2, width: 312, maxWidth: "100%" }}>
        {header}
        {children}
        {footer}
      </Box>
    </AlertDialog>
  );
}
