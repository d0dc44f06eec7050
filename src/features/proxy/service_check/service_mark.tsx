import Box from "@mui/material/Box";
import { tint } from "../../../core/theme/css_colors.ts";
import { disc } from "../../../core/theme/disc.ts";
import type { ServiceBrand } from "./service_brand.ts";
import type { ServiceStatusLook } from "./service_status_look.ts";

/** A service's icon with its verdict on the corner, once there is one. */
export function ServiceMark({ brand, look, radius }: { brand: ServiceBrand; look: ServiceStatusLook; radius: number }) {
  return (
    <Box aria-hidden sx={{ position: "relative", flex: "none", display: "flex" }}>
      <Box sx={{ ...disc(2 * radius), bgcolor: tint(brand.color, 15) }}>
        <brand.Icon sx={{ fontSize: 1.1 * radius, color: brand.color }} />
      </Box>
      {look.Icon && (
        <look.Icon
          sx={{
            position: "absolute",
            right: -3,
            bottom: -3,
            fontSize: 0.9 * radius,
            borderRadius: "50%",
            bgcolor: "var(--surface)",
            color: look.color,
          }}
        />
      )}
    </Box>
  );
}
