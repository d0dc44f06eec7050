import SearchIcon from "@mui/icons-material/SearchRounded";
import Box from "@mui/material/Box";
import ButtonBase from "@mui/material/ButtonBase";
import { type ReactNode, useState } from "react";
import { splitScannerEndpoint } from "../model/outbound_info_card.ts";

interface Props {
  type: string;
  /** Such as the member that a group uses now. */
  trailing?: ReactNode;
}

/** An outbound's protocol in one line. The address that a scan has found is folded behind a magnifier. */
export function ProxyTypeLabel({ type, trailing }: Props) {
  const [isExpanded, setExpanded] = useState(false);
  const found = splitScannerEndpoint(type);
  return (
    <Box component="bdi" sx={{ minWidth: 0, overflowX: "clip", textOverflow: "ellipsis", whiteSpace: "nowrap" }}>
      {found ? (
        <>
          {found.before} ·{" "}
          <ButtonBase
            aria-label={found.endpoint}
            aria-expanded={isExpanded}
            onClick={() => setExpanded(!isExpanded)}
            sx={{
              px: 0.25,
              borderRadius: 1,
              font: "inherit",
              verticalAlign: "bottom",
              color: isExpanded ? "primary.main" : "inherit",
              "&::after": { content: '""', position: "absolute", inset: "-14px -12px" }, // for the finger
            }}
          >
            <SearchIcon sx={{ fontSize: "1.25em" }} />
            {isExpanded && <span>&nbsp;{found.endpoint}</span>}
          </ButtonBase>
          {found.after}
        </>
      ) : (
        type
      )}
      {trailing}
    </Box>
  );
}
