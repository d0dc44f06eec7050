import AddIcon from "@mui/icons-material/AddRounded";
import DeleteIcon from "@mui/icons-material/DeleteOutlineRounded";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import IconButton from "@mui/material/IconButton";
import ListItem from "@mui/material/ListItem";
import ListItemText from "@mui/material/ListItemText";
import { type FormEvent, useState } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import type { Close } from "../../../core/router/overlays.ts";
import { latinDigits } from "../../../core/utils/text/latin_digits.ts";
import { isIpCidr } from "../../../core/utils/text/text_checks.ts";
import { CustomTextFormField } from "../../../core/widget/inputs/custom_text_form_field.tsx";
import { AlertDialog } from "../../../core/widget/sheets/alert_dialog.tsx";

interface Props {
  ranges: readonly string[];
  close: Close<readonly string[]>;
}

/** Answers the addresses that stay out of the VPN. */
export default function ExcludedRangesDialog({ ranges: before, close }: Props) {
  const { common, pages } = useTranslations();
  const t = pages.settings.inbound.excludedRanges;
  const [ranges, setRanges] = useState(before);
  const [text, setText] = useState("");
  const [isInvalid, setInvalid] = useState(false);

  /** The ranges with the one in the field; none when that is no range. */
  const withText = () => {
    const range = text.trim();
    const isUsable = range === "" || isIpCidr(range);
    setInvalid(!isUsable);
    if (!isUsable) return null;
    return range === "" || ranges.includes(range) ? ranges : [...ranges, range];
  };
  const add = (event: FormEvent) => {
    event.preventDefault();
    const next = withText();
    if (!next) return;
    setRanges(next);
    setText("");
  };
  const finish = () => {
    const next = withText();
    if (next) close(next);
  };
  return (
    <AlertDialog
      title={t.title}
      actions={
        <>
          <Button onClick={() => close()}>{common.cancel}</Button>
          <Button onClick={finish}>{common.done}</Button>
        </>
      }
    >
      {t.hint}
      <Box sx={{ py: 1 }}>
        {ranges.map((range) => (
          <ListItem
            key={range}
            disableGutters
            secondaryAction={
              <IconButton
                edge="end"
                aria-label={`${common.delete} ${range}`}
                onClick={() => setRanges(ranges.filter((other) => other !== range))}
              >
                <DeleteIcon />
              </IconButton>
            }
          >
            <ListItemText primary={<bdi>{range}</bdi>} />
          </ListItem>
        ))}
      </Box>
      <Box component="form" onSubmit={add} sx={{ display: "flex", alignItems: "start", gap: 1, pt: 1 }}>
        <CustomTextFormField
          hint={t.addHint}
          value={text}
          onChange={(next) => {
            setText(next);
            setInvalid(false);
          }}
          error={isInvalid ? t.invalid : null}
          filter={latinDigits}
          autoCorrect={false}
          autoFocus={before.length === 0}
        />
        <IconButton type="submit" edge="end" aria-label={common.add}>
          <AddIcon />
        </IconButton>
      </Box>
    </AlertDialog>
  );
}
