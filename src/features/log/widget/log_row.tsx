import { styled } from "@mui/material/styles";
import type { KeyboardEvent, MouseEvent } from "react";
import { type Level, shortName } from "../../../core/logger/log_level.ts";
import { type LogRecord, messageOf } from "../../../core/logger/log_record.ts";
import { color } from "../../../core/theme/css_colors.ts";
import { toLocalIso } from "../../../core/utils/format/local_iso.ts";

/** Where the menu of a record opens. */
export interface MenuPlace {
  readonly top: number;
  readonly left: number;
}

interface Props {
  record: LogRecord;
  onMenu: (record: LogRecord, place: MenuPlace) => void;
}

export function LogRow({ record, onMenu }: Props) {
  const open = (event: MouseEvent | KeyboardEvent) => {
    event.preventDefault();
    const isMouse = "pointerType" in event.nativeEvent && event.nativeEvent.pointerType === "mouse";
    const { top, left, width, height } = event.currentTarget.getBoundingClientRect();
    const centre = { top: top + height / 2, left: left + width / 2 };
    onMenu(record, isMouse && "clientX" in event ? { top: event.clientY, left: event.clientX } : centre);
  };
  return (
    <Row
      dir="ltr"
      tabIndex={0}
      aria-haspopup="menu"
      onContextMenu={open}
      onKeyDown={(event) => event.key === "Enter" && open(event)} // a remote control has no menu key
    >
      <div>
        <span style={{ fontWeight: 600, color: colorOf(record.level) }}>{shortName(record.level)}</span>
        <span style={{ flex: "1 1 0", overflow: "hidden", textOverflow: "ellipsis" }}>{record.loggerName}</span>
        <span>{toLocalIso(record.time).slice(11, 19)}</span>
      </div>
      {messageOf(record)}
    </Row>
  );
}

const heading = {
  display: "flex",
  columnGap: 1,
  typography: "labelMedium",
  color: "onSurfaceVariant",
  whiteSpace: "nowrap",
};

/** A busy core replaces all rows in sight several times a second, so their style is worked out only once. */
const Row = styled("div")(({ theme }) =>
  theme.unstable_sx({
    scrollMarginBottom: "160px", // the filters lie on the end of the page
    py: 1,
    borderBottom: 1,
    borderColor: "outlineVariant",
    typography: "bodyMedium",
    overflowWrap: "anywhere",
    whiteSpace: "pre-line",
    fontVariantNumeric: "tabular-nums",
    "& > div": heading,
  }),
);

const levelColors: Partial<Record<Level, string>> = {
  FINEST: "#40C4FF",
  FINER: "#40C4FF",
  FINE: "#9E9E9E",
  CONFIG: "#9E9E9E",
  INFO: "#8BC34A",
  WARNING: "#FF9800",
  SEVERE: "#FF5252",
  SHOUT: "#F44336",
};

/** Drawn towards the text's own colour, or it could not be read on a light page. */
function colorOf(level: Level): string {
  const hue = levelColors[level];
  return hue ? `color-mix(in srgb, ${hue} 55%, ${color.onSurface})` : "inherit";
}
