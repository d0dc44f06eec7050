/*
 * Offers the ways in which a finished text can leave the app: by copying, as a message, as a file
 * for another app or saved on the device. The text's length decides whether the first two appear,
 * and whether it is JSON decides the file's ending. The services are read from the container when
 * a button is pressed, not while rendering.
 */
import FileIcon from "@mui/icons-material/AttachFileRounded";
import TextIcon from "@mui/icons-material/ChatBubbleOutlineRounded";
import CheckIcon from "@mui/icons-material/CheckRounded";
import CopyIcon from "@mui/icons-material/ContentCopyRounded";
import SaveIcon from "@mui/icons-material/SaveAltRounded";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import Tooltip from "@mui/material/Tooltip";
import Typography from "@mui/material/Typography";
import type { ReactNode } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { jsonExporterProvider } from "../../../core/notification/json_exporter.ts";
import { shareAsFile } from "../../../core/notification/share_as_file.ts";
import { useContainer } from "../../../core/state/react.tsx";
import { uriUtilsProvider } from "../../../core/utils/device/uri_utils.ts";
import { useCopy } from "../../common/widget/use_copy.ts";
import type { SharedText } from "./share_maker.ts";
import { sharedFileName } from "./shared_file_name.ts";

/** Longer texts go neither onto the clipboard nor into a message. */
const mostPassedOn = 262_144;

/** How a text leaves the app; a file gets the name. */
export function ShareWays({ shared: { text, isJson }, name }: { shared: SharedText; name: string }) {
  const { share } = useTranslations().pages.profiles;
  const { copied } = useTranslations().dialogs.qrCode;
  const t = share.mode;
  const app = useContainer();
  // `isCopied` swaps both icon and label, so the accessible name of the button changes too.
  const [isCopied, copy] = useCopy();
  const ext = isJson ? "json" : "txt";
  // The shared and the saved file get the same name: `a:b` with a JSON text becomes `a_b.json`.
  const fileName = sharedFileName(name, ext);
  // This counts UTF-16 units, so a character outside the basic plane counts twice. A text of
  // exactly 262144 still passes; beyond that only the two file ways are left.
  const isShort = text.length <= mostPassedOn;
  return (
    <>
      {!isShort && <Typography variant="bodySmall">{share.tooLargeToCopy}</Typography>}
      <Box sx={{ display: "flex", flexWrap: "wrap", gap: 0.75 }}>
        {isShort && (
          <>
            <Way
              isMain
              icon={isCopied ? <CheckIcon /> : <CopyIcon />}
              label={isCopied ? copied : share.copy}
              onClick={() => copy(text)}
            />
            <Way
              icon={<TextIcon />}
              label={t.shareText}
              hint={t.shareTextHint}
              onClick={() => app.read(uriUtilsProvider).tryShareText(text)}
            />
          </>
        )}
        <Way
          icon={<FileIcon />}
          label={t.shareFile}
          hint={t.shareFileHint({ ext })}
          onClick={() => shareAsFile(app, fileName, text)}
        />
        <Way
          icon={<SaveIcon />}
          label={t.saveDevice}
          hint={t.saveDeviceHint({ ext })}
          onClick={() => app.read(jsonExporterProvider).save("a shared text", fileName, text)}
        />
      </Box>
    </>
  );
}

interface WayProps {
  icon: ReactNode;
  label: string;
  /**
   * Shown as a tooltip; the empty default shows none.
   */
  hint?: string;
  /**
   * Left out for the others rather than set to false: React drops an undefined data attribute, but
   * would write `false` into the page.
   */
  isMain?: boolean;
  onClick: () => void;
}

/**
 * With `describeChild` the hint becomes the button's description, so the label remains its
 * accessible name.
 */
function Way({ icon, label, hint = "", isMain, onClick }: WayProps) {
  return (
    <Tooltip title={hint} describeChild>
      <Button data-first-focus={isMain} variant={isMain ? "contained" : "tonal"} onClick={onClick} sx={way}>
        {icon}
        {label}
      </Button>
    </Tooltip>
  );
}

/**
 * The buttons grow evenly from 4.5em and wrap when a row is full; a `minWidth` of 0 lets them get
 * narrower than their label.
 */
const way = {
  flex: "1 1 4.5em",
  flexDirection: "column",
  gap: 0.5,
  minWidth: 0,
  minHeight: 56,
  px: 0.5,
  borderRadius: 3,
  typography: "labelMedium",
  "& svg": { fontSize: 20 },
};
