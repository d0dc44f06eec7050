/*
 * Draws one entry of the configuration as a row with its drag handle, title, protocol, address and
 * a delete button. Texts are read from the entry on each render, and the callbacks leave all
 * changes to the parent. The protocol and the address sit in `bdi` elements, so that in a
 * right-to-left language they don't get mixed up with the dot between them.
 */
import DeleteIcon from "@mui/icons-material/DeleteOutlineRounded";
import Box from "@mui/material/Box";
import IconButton from "@mui/material/IconButton";
import Typography from "@mui/material/Typography";
import type { ReactNode } from "react";
import { isJsonNumber, type JsonObject } from "../../../core/json/json.ts";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { color, surface } from "../../../core/theme/css_colors.ts";
import { TapRow } from "../../../core/widget/lists/tap_row.tsx";
import { protocolName } from "../../proxy/model/tag_labels.ts";
import { textIn } from "./config_entries.ts";

/**
 * Without a tag the protocol's name stands in, so the row and its delete button still have a
 * label.
 */
export const titleOf = (entry: JsonObject): string => textIn(entry, "tag") || protocolName(textIn(entry, "type"));

interface Props {
  entry: JsonObject;
  dragHandle: ReactNode;
  onEdit: () => void;
  onRemove: () => void;
}

/** What a proxy is called, what it speaks, and where its server is. */
export function EntryRow({ entry, dragHandle, onEdit, onRemove }: Props) {
  const { remove } = useTranslations().pages.configEditor;
  const title = titleOf(entry);
  const port = entry.get("server_port");
  const server = textIn(entry, "server");
  // Needs both parts: with a server "a.example" and port 443 it is "a.example:443", otherwise it
  // is falsy and the dot is left out too.
  const address = server && isJsonNumber(port) && `${server}:${port.digits}`;
  return (
    <TapRow label={title} onTap={onEdit} sx={{ ...surface(color.card), minHeight: 72, py: 1, pr: 1, borderRadius: 4 }}>
      {dragHandle}
      <Box sx={{ flexGrow: 1, minWidth: 0, overflowWrap: "anywhere" }}>
        <Typography variant="bodyLarge" component="h3" dir="auto" sx={{ textAlign: "left" }}>
          {title}
        </Typography>
        <Typography variant="bodyMedium" color="textSecondary">
          <bdi>{protocolName(textIn(entry, "type"))}</bdi>
          {address && (
            <>
              {" · "}
              <bdi>{address}</bdi>
            </>
          )}
        </Typography>
      </Box>
      <IconButton aria-label={`${remove} ${title}`} onClick={onRemove}>
        <DeleteIcon />
      </IconButton>
    </TapRow>
  );
}
