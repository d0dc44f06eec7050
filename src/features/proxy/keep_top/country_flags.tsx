/*
 * Draws a small flag for each country code in a wrapping row; the code is also the React key, so
 * it may occur only once.
 */
import Box from "@mui/material/Box";
import { CountryFlag } from "../../../core/widget/country_flag.tsx";

/** Within a line of text. */
export function CountryFlags({ countries }: { countries: Iterable<string> }) {
  return (
    <Box component="span" sx={{ display: "flex", flexWrap: "wrap", gap: 0.5 }}>
      {[...countries].map((code) => (
        <CountryFlag key={code} country={code} size={20} radius={5} />
      ))}
    </Box>
  );
}
