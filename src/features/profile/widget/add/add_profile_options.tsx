import AddIcon from "@mui/icons-material/AddRounded";
import ClipboardIcon from "@mui/icons-material/ContentPasteRounded";
import HelpIcon from "@mui/icons-material/HelpOutlineRounded";
import FileIcon from "@mui/icons-material/InsertDriveFileOutlined";
import QrCodeIcon from "@mui/icons-material/QrCodeScannerRounded";
import Box from "@mui/material/Box";
import Card from "@mui/material/Card";
import CardActionArea from "@mui/material/CardActionArea";
import Chip from "@mui/material/Chip";
import CircularProgress from "@mui/material/CircularProgress";
import FormControlLabel from "@mui/material/FormControlLabel";
import Stack from "@mui/material/Stack";
import Switch from "@mui/material/Switch";
import Typography from "@mui/material/Typography";
import type { ReactNode } from "react";
import { useTranslations } from "../../../../core/localization/use_translations.ts";
import { dialogNotifierProvider } from "../../../../core/router/dialog/dialog_notifier.ts";
import { useContainer, useWatch } from "../../../../core/state/react.tsx";
import { SheetHeader } from "../../../../core/widget/sheets/sheet_header.tsx";
import { qrImageNotifierProvider } from "../../../qr_image/notifier/qr_image_notifier.ts";
import { addFromClipboard, addFromFiles, addFromQrCode } from "../../notifier/add_from_device.ts";
import { addProfilePageNotifierProvider } from "../../notifier/add_profile_page_notifier.ts";
import { freeSwitchNotifierProvider } from "../../notifier/free_switch_notifier.ts";
import { PhoneImportPanel } from "../../phone_import/phone_import_panel.tsx";
import { FreeBtns } from "./free_btns.tsx";

/** Where a profile can come from. */
export function AddProfileOptions({ isFree, isTv }: { isFree: boolean; isTv: boolean }) {
  const { common, pages } = useTranslations();
  const app = useContainer();
  const isReading = useWatch(qrImageNotifierProvider);
  return (
    <>
      <SheetHeader title={pages.profiles.add} />
      <Box sx={{ containerType: "inline-size" }}>
        <Box sx={sources}>
          <Source icon={<ClipboardIcon />} label={common.clipboard} onClick={() => addFromClipboard(app)} />
          <Source
            icon={isReading ? <CircularProgress size={32} /> : <FileIcon />}
            label={common.file}
            onClick={() => addFromFiles(app)}
          />
          {!isTv && <Source icon={<QrCodeIcon />} label={common.qrCode} onClick={() => addFromQrCode(app)} />}
          <Source
            icon={<AddIcon />}
            label={common.manually}
            onClick={() => app.read(addProfilePageNotifierProvider.notifier).goManual()}
          />
        </Box>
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

/** In one row, two by two where that leaves no room for their names, and in large text one below the other. */
const sources = {
  display: "grid",
  gridAutoColumns: "1fr",
  gap: 2,
  pt: 1,
  "@container (width > 32rem)": { gridAutoFlow: "column" },
  "@container (15rem < width <= 32rem)": {
    gridTemplateColumns: "1fr 1fr",
    "& > :last-child:nth-of-type(odd)": { gridColumn: "span 2" },
  },
};

/** Stays in sight below a long list. */
const bar = {
  position: "sticky",
  bottom: -24, // over the sheet's own padding
  zIndex: 1,
  flexWrap: "wrap",
  alignItems: "center",
  justifyContent: "space-between",
  columnGap: 2,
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
  "@container (width <= 15rem)": { gridAutoFlow: "column", justifyContent: "start", gap: 2, minHeight: 64, px: 2 },
  "& svg": { fontSize: 32, color: "primary.main" },
} as const;
