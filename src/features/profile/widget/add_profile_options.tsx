import AddIcon from "@mui/icons-material/AddRounded";
import ClipboardIcon from "@mui/icons-material/ContentPasteRounded";
import HelpIcon from "@mui/icons-material/HelpOutlineRounded";
import FileIcon from "@mui/icons-material/InsertDriveFileOutlined";
import QrCodeIcon from "@mui/icons-material/QrCodeScannerRounded";
import Box from "@mui/material/Box";
import Card from "@mui/material/Card";
import CardActionArea from "@mui/material/CardActionArea";
import Chip from "@mui/material/Chip";
import FormControlLabel from "@mui/material/FormControlLabel";
import Stack from "@mui/material/Stack";
import Switch from "@mui/material/Switch";
import Typography from "@mui/material/Typography";
import type { ReactNode } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import { useContainer } from "../../../core/state/react.tsx";
import { SheetHeader } from "../../../core/widget/sheet_header.tsx";
import { addFromClipboard, addFromFiles, addFromQrCode } from "../notifier/add_from_device.ts";
import { addProfilePageNotifierProvider } from "../notifier/add_profile_page_notifier.ts";
import { freeSwitchNotifierProvider } from "../notifier/free_switch_notifier.ts";
import { PhoneImportPanel } from "../phone_import/phone_import_panel.tsx";
import { FreeBtns } from "./free_btns.tsx";

/** Where a profile can come from. */
export function AddProfileOptions({ isFree, isTv }: { isFree: boolean; isTv: boolean }) {
  const { common, pages } = useTranslations();
  const app = useContainer();
  return (
    <>
      <SheetHeader title={pages.profiles.add} />
      <Box sx={sources}>
        <Source icon={<ClipboardIcon />} label={common.clipboard} onClick={() => addFromClipboard(app)} />
        <Source icon={<FileIcon />} label={common.file} onClick={() => addFromFiles(app)} />
        {!isTv && <Source icon={<QrCodeIcon />} label={common.qrCode} onClick={() => addFromQrCode(app)} />}
        <Source
          icon={<AddIcon />}
          label={common.manually}
          onClick={() => app.read(addProfilePageNotifierProvider.notifier).goManual()}
        />
      </Box>
      {isFree ? <FreeBtns /> : isTv && <PhoneImportPanel />}
      <Stack direction="row" sx={bar}>
        <FormControlLabel
          label={common.free}
          control={
            <Switch
              checked={isFree}
              onChange={(_, isOn) => app.read(freeSwitchNotifierProvider.notifier).onChange(isOn)}
            />
          }
          sx={{ gap: 1.5, m: 0 }}
        />
        <Chip
          icon={<HelpIcon />}
          label={common.help}
          onClick={() => app.read(dialogNotifierProvider).showNoActiveProfile()}
        />
      </Stack>
    </>
  );
}

/** All in one row, or only two where four would be too narrow for their names. */
const sources = {
  display: "grid",
  gridTemplateColumns: "repeat(auto-fit, minmax(clamp(25% - 13px, (24rem - 100%) * 999, 50% - 9px), 1fr))",
  gap: 2,
  pt: 1,
};

/** Stays in sight below a long list. */
const bar = {
  position: "sticky",
  bottom: -24, // over the sheet's own padding
  zIndex: 1,
  alignItems: "center",
  justifyContent: "space-between",
  minHeight: 88,
  mb: -3,
  px: 1,
  pt: 1,
  pb: 3,
  bgcolor: "surfaceContainerLow",
} as const;

function Source({ icon, label, onClick }: { icon: ReactNode; label: string; onClick: () => void }) {
  return (
    <Card variant="outlined" sx={{ bgcolor: "transparent" }}>
      <CardActionArea onClick={onClick} sx={source}>
        {icon}
        <Typography variant="labelLarge">{label}</Typography>
      </CardActionArea>
    </Card>
  );
}

const source = {
  display: "grid",
  alignContent: "center",
  justifyItems: "center",
  gap: 1,
  height: "100%",
  minHeight: 96,
  p: 1,
  textAlign: "center",
  overflowWrap: "anywhere",
  "& svg": { fontSize: 32, color: "primary.main" },
} as const;
