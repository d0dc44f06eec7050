import Box from "@mui/material/Box";

/** A secret as it is read aloud and typed: every character stands apart from those that look like it. */
export function ProxySecretText({ children }: { children: string }) {
  return (
    <Box component="bdi" dir="ltr" sx={{ fontFamily: "monospace", fontFeatureSettings: '"tnum"', letterSpacing: 0.5 }}>
      {children}
    </Box>
  );
}
