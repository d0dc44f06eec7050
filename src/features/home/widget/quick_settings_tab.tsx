import ExpandLessIcon from "@mui/icons-material/ExpandLessRounded";
import ButtonBase from "@mui/material/ButtonBase";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { bottomSheetsNotifierProvider } from "../../../core/router/bottom_sheets/bottom_sheets_notifier.ts";
import { useContainer } from "../../../core/state/react.tsx";

export function QuickSettingsTab() {
  const { home } = useTranslations().pages;
  const app = useContainer();
  return (
    <ButtonBase onClick={() => void app.read(bottomSheetsNotifierProvider).showQuickSettings()} sx={tab}>
      {home.quickSettings}
      <ExpandLessIcon sx={{ fontSize: 16 }} />
    </ButtonBase>
  );
}

const tab = {
  gap: 0.5,
  minHeight: 32,
  px: 2,
  py: 0.75,
  borderRadius: "16px 16px 0 0",
  typography: "labelLarge",
  bgcolor: "primaryContainer",
  color: "onPrimaryContainer",
  "&::after": { content: '""', position: "absolute", inset: "-16px 0 0" }, // 48 for the finger
};
