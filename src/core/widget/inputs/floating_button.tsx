import Box from "@mui/material/Box";
import Fab, { type FabProps } from "@mui/material/Fab";

/** A page's main action, as the `footer` of its scaffold. A remote control reaches it from the end of every row. */
export function FloatingButton(props: Omit<FabProps, "sx">) {
  return (
    <Box sx={{ display: "flex", justifyContent: "end", p: 2, pointerEvents: "none" }}>
      <Fab data-main-action {...props} sx={{ pointerEvents: "auto" }} />
    </Box>
  );
}

/** For a control at the end of a card that the button floats over. */
export const clearOfFloatingButton = { mr: 6 };
