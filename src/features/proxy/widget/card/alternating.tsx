import Box from "@mui/material/Box";
import { type ReactNode, useEffect, useState } from "react";
import { appSeen } from "../../../../core/widget/motion/ambient_motion.ts";

/** Two things to say in one place, in turn. Both keep their room, so that nothing around them moves. */
export function Alternating({ first, second }: { first: ReactNode; second: ReactNode }) {
  const [isFirst, setFirst] = useState(true);
  useEffect(() => {
    const timer = setInterval(() => appSeen.value && setFirst((was) => !was), 3000);
    return () => clearInterval(timer);
  }, []);
  return (
    <Box sx={{ display: "grid", alignItems: "center" }}>
      <Box sx={isFirst ? shown : hidden}>{first}</Box>
      <Box sx={isFirst ? hidden : shown}>{second}</Box>
    </Box>
  );
}

const shown = { gridArea: "1 / 1", minWidth: 0, transition: "opacity 400ms linear, visibility 400ms" };
const hidden = { ...shown, opacity: 0, visibility: "hidden" };
