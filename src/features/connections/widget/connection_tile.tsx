import CloseIcon from "@mui/icons-material/CloseRounded";
import PodcastsIcon from "@mui/icons-material/PodcastsRounded";
import SwapHorizIcon from "@mui/icons-material/SwapHorizRounded";
import Box from "@mui/material/Box";
import IconButton from "@mui/material/IconButton";
import Tooltip from "@mui/material/Tooltip";
import Typography, { type TypographyProps } from "@mui/material/Typography";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { color, surface } from "../../../core/theme/css_colors.ts";
import { cutAfter } from "../../../core/theme/cut_after.ts";
import { ByteFormatter } from "../../../core/utils/format/byte_formatter.ts";
import type { Connection } from "../../../korvanecore/generated/kcore/connections_pb.ts";
import { displayChain, programName } from "../model/connection_texts.ts";
import { ChainText } from "./chain_text.tsx";

interface Props {
  connection: Connection;
  onClose: () => void;
}

export function ConnectionTile({ connection, onClose }: Props) {
  const { close, finalRule } = useTranslations().pages.connections;
  const { host, destination, network, protocol, process, rule } = connection;
  const chain = displayChain(connection.chain);
  const facts = [programName(process), protocol ? `${network}/${protocol}` : network, host && destination];
  return (
    <Box sx={row}>
      {network === "udp" ? <PodcastsIcon /> : <SwapHorizIcon />}
      <Box sx={{ flexGrow: 1, minWidth: 0, display: "flex", flexDirection: { xs: "column", sm: "row" }, columnGap: 2 }}>
        <Box sx={{ flexGrow: 1, minWidth: 0 }}>
          <Line variant="bodyLarge" color="textPrimary" lines={2}>
            {host || destination}
          </Line>
          <Line variant="bodyMedium">{facts.filter(Boolean).join("  ·  ")}</Line>
          {chain.length > 0 && (
            <Line variant="bodyMedium" color="primary">
              <ChainText names={chain} />
            </Line>
          )}
          <Line variant="bodySmall" lines={2}>
            {rule || finalRule}
          </Line>
        </Box>
        <Box sx={measures}>
          <Box
            sx={{
              display: "flex",
              flexWrap: "wrap",
              flexDirection: { sm: "column" },
              alignItems: { sm: "end" },
              columnGap: 1.5,
            }}
          >
            <bdi>↑ {ByteFormatter.speed(connection.uploadSpeed)}</bdi>
            <bdi>↓ {ByteFormatter.speed(connection.downloadSpeed)}</bdi>
          </Box>
          <bdi>
            {ByteFormatter.size(connection.upload)} / {ByteFormatter.size(connection.download)}
          </bdi>
        </Box>
      </Box>
      <Tooltip title={close}>
        <IconButton onClick={onClose}>
          <CloseIcon />
        </IconButton>
      </Tooltip>
    </Box>
  );
}

const row = {
  ...surface(color.card),
  display: "flex",
  alignItems: "center",
  gap: 2,
  pl: 2,
  pr: 0.5,
  py: 1.5,
  borderRadius: 4,
  color: "onSurfaceVariant",
};

/** Is cut at its own end, also where the page reads the other way. */
function Line({
  lines = 1,
  children,
  ...look
}: Pick<TypographyProps, "variant" | "color" | "children"> & { lines?: number }) {
  return (
    <Typography component="div" sx={{ display: "flex" }} {...look}>
      <Box component="bdi" sx={{ ...cutAfter(lines), overflowWrap: "anywhere" }}>
        {children}
      </Box>
    </Typography>
  );
}

/** Beside the texts, or below them where there is no room. */
const measures = {
  flex: "none",
  pt: { xs: 0.5, sm: 0 },
  display: "grid",
  alignContent: "start",
  justifyItems: { xs: "start", sm: "end" },
  typography: "bodySmall",
  fontVariantNumeric: "tabular-nums",
};
