/*
 * Shows the known protocols by name and closes with the one that was tapped. Those that belong
 * among the endpoints carry a badge, as the answer also tells which list the new entry goes to.
 */
import Chip from "@mui/material/Chip";
import ListItemButton from "@mui/material/ListItemButton";
import ListItemText from "@mui/material/ListItemText";
import Typography from "@mui/material/Typography";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import type { Close } from "../../../core/router/overlays.ts";
import { AlertDialog } from "../../../core/widget/sheets/alert_dialog.tsx";
import { protocolName } from "../../proxy/model/tag_labels.ts";
import { type Protocol, protocols } from "./new_entry.ts";

/**
 * Built once when the module loads. `map` makes a new array, so sorting leaves the shared
 * `protocols` in order, and the fixed "en" keeps the rows in the same order whatever the app's
 * language.
 */
const rows = protocols
  .map((protocol) => ({ protocol, name: protocolName(protocol.type) }))
  .sort((a, b) => a.name.localeCompare(b.name, "en"));

/** What the new proxy speaks. */
export default function ProtocolPickerDialog({ close }: { close: Close<Protocol> }) {
  const { pickTitle, pickSubtitle, endpointBadge } = useTranslations().pages.configEditor;
  return (
    <AlertDialog title={pickTitle}>
      <Typography variant="bodyMedium">{pickSubtitle}</Typography>
      {rows.map(({ protocol, name }) => (
        <ListItemButton key={protocol.type} onClick={() => close(protocol)} sx={{ mx: -2, borderRadius: 3 }}>
          <ListItemText primary={<bdi>{name}</bdi>} />
          {protocol.list === "endpoints" && <Chip size="small" label={endpointBadge} />}
        </ListItemButton>
      ))}
    </AlertDialog>
  );
}
