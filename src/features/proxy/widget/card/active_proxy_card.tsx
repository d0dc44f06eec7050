import Box from "@mui/material/Box";
import Card from "@mui/material/Card";
import type { ActiveProxyCardData } from "../../model/active_proxy_card_data.ts";
import { HopStepRow } from "./hop_step_row.tsx";
import { ServerStepRow } from "./server_step_row.tsx";
import { StepRail } from "./step_rail.tsx";

/** The way of the traffic from the top down: a hop that unblocks comes before the proxy, one that secures after it. */
export default function ActiveProxyCardView({ card }: { card: ActiveProxyCardData }) {
  const { hopStep, serverStep, chainStatus } = card;
  if (!hopStep) {
    return (
      <Card>
        <ServerStepRow card={card} />
      </Card>
    );
  }
  const isHopFirst = chainStatus === "unblocker";
  // Each row lies on two lines of the grid: so the rail finds the middle of both, however high they are.
  return (
    <Card sx={{ position: "relative", display: "grid", gridTemplate: "repeat(4, auto) / minmax(0, 1fr)" }}>
      <Box sx={{ gridArea: isHopFirst ? "3 / 1 / 5" : "1 / 1 / 3" }}>
        <ServerStepRow card={card} />
      </Box>
      <Box sx={{ gridArea: isHopFirst ? "1 / 1 / 3" : "3 / 1 / 5" }}>
        <HopStepRow card={card} step={hopStep} />
      </Box>
      <Box sx={{ gridArea: "2 / 1 / 4", pl: "26.5px", py: "20px", pointerEvents: "none", position: "relative" }}>
        <StepRail step={isHopFirst ? serverStep : hopStep} />
      </Box>
    </Card>
  );
}
