import Fab, { type FabProps } from "@mui/material/Fab";

/** A page's main action, as the `footer` of its scaffold. A remote control reaches it from the end of every row. */
export function FloatingButton(props: Omit<FabProps, "sx">) {
  return <Fab data-main-action {...props} sx={{ display: "flex", m: 2, ml: "auto" }} />;
}

/** For a control at the end of a card that the button floats over. */
export const clearOfFloatingButton = { mr: 6 };
