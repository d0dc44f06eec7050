import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import { useState } from "react";
import { useTranslations } from "../../../../core/localization/use_translations.ts";
import type { Close } from "../../../../core/router/overlays.ts";
import { cutAfter } from "../../../../core/theme/cut_after.ts";
import { OptionRow } from "../../../../core/widget/lists/option_row.tsx";
import { AlertDialog } from "../../../../core/widget/sheets/alert_dialog.tsx";
import { protocol } from "../../data/protocol.ts";

/** Answers those of the texts that the user wants to add. */
export default function QrCodesDialog({ texts, close }: { texts: readonly string[]; close: Close<readonly string[]> }) {
  const { common, pages } = useTranslations();
  const { found, add } = pages.profiles.qrImage;
  const [left, setLeft] = useState<readonly string[]>([]);
  const chosen = texts.filter((text) => !left.includes(text));
  const toggle = (text: string) =>
    setLeft(left.includes(text) ? left.filter((other) => other !== text) : [...left, text]);
  return (
    <AlertDialog
      title={found({ n: texts.length })}
      actions={
        <>
          <Button onClick={() => close()}>{common.cancel}</Button>
          <Button disabled={chosen.length === 0} onClick={() => close(chosen)}>
            {add({ n: chosen.length })}
          </Button>
        </>
      }
    >
      <Box sx={{ "& .MuiListItemText-secondary": twoLinesOfCode }}>
        {texts.map((text) => (
          <OptionRow
            key={text}
            kind="checkbox"
            label={protocol(text)}
            detail={text}
            checked={chosen.includes(text)}
            onClick={() => toggle(text)}
          />
        ))}
      </Box>
    </AlertDialog>
  );
}

const twoLinesOfCode = {
  ...cutAfter(2),
  unicodeBidi: "plaintext",
  fontFamily: "monospace",
  overflowWrap: "anywhere",
} as const;
