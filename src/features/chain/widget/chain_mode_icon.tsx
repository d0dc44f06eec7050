import CloudIcon from "@mui/icons-material/CloudRounded";
import LinkIcon from "@mui/icons-material/LinkRounded";
import PsiphonIcon from "@mui/icons-material/LocalParkingRounded";
import type { ChainMode } from "../../../singbox/model/chain_mode.ts";

const marks = {
  psiphon: [PsiphonIcon, "#d52027"],
  warp: [CloudIcon, "#f6821f"],
  profile: [LinkIcon, "#3282b8"],
} as const;

/** A hop's engine, in the colour that people know it by. */
export function ChainModeIcon({ mode, size }: { mode: ChainMode; size: number }) {
  const [Icon, brand] = marks[mode];
  return <Icon sx={{ fontSize: size, color: brand }} />;
}
