/*
 * Shows the import's address as a code on a card, and in its place the reason when the server has
 * locked itself.
 */
import LockIcon from "@mui/icons-material/LockRounded";
import PhoneIcon from "@mui/icons-material/SmartphoneRounded";
import Card from "@mui/material/Card";
import Typography from "@mui/material/Typography";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { LanSiteCode } from "../../common/widget/lan_site_code.tsx";
import { phoneImportProvider } from "./phone_import.ts";

/** Where a phone can send a link to this TV. */
export function PhoneImportPanel() {
  const t = useTranslations().pages.profiles.fromPhone;
  // Watching is also what keeps the server running: the provider is disposed without delay once
  // its last listener, such as this panel, is gone.
  const site = useWatch(phoneImportProvider);
  // While there is no value yet, `isLocked` is undefined and no problem is passed on.
  return (
    <Card sx={{ p: 2, mt: 2, overflow: "visible" }}>
      <LanSiteCode
        size={172}
        title={
          <Typography variant="titleMedium" sx={{ display: "flex", alignItems: "center", gap: 1 }}>
            <PhoneIcon color="primary" />
            {t.title}
          </Typography>
        }
        site={site}
        texts={t}
        problem={site.value?.isLocked ? { icon: <LockIcon />, text: t.locked } : undefined}
      />
    </Card>
  );
}
