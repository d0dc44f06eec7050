import ShieldIcon from "@mui/icons-material/ShieldRounded";
import Box from "@mui/material/Box";
import type { ChainMode } from "../../../singbox/model/chain_mode.ts";
import type { ChainType } from "../../../singbox/model/chain_type.ts";
import { hopColors } from "./hop_colors.ts";
import { OrbitShield } from "./orbit_shield.tsx";
import { PassingDoor } from "./passing_door.tsx";

interface Props {
  type: ChainType;
  mode: ChainMode;
  isOn: boolean;
}

/** The mark of a hop, which has colour and moves while the hop is on. */
export function ChainTypeIcon({ type, mode, isOn }: Props) {
  const [accent, second] = hopColors(type, mode);
  return (
    <Box sx={[box, isOn && { color: accent, willChange: "transform" }]}>
      {type === "unblocker" ? (
        <PassingDoor size={20} isMoving={isOn} />
      ) : isOn ? (
        <OrbitShield shield={accent} orbit={second} />
      ) : (
        <ShieldIcon sx={{ fontSize: 17 }} />
      )}
    </Box>
  );
}

const box = {
  flex: "none",
  display: "grid",
  placeItems: "center",
  width: 22,
  height: 22,
  color: "onSurfaceVariant",
};
