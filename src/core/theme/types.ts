import type { TypographyStyle } from "@mui/material/styles";
import type { ColorRole } from "./seed_schemes.ts";
import type { TypeRole } from "./typography.ts";

type OwnColors = Record<Exclude<ColorRole, "primary" | "secondary" | "error" | "success" | "warning">, string>;
type OwnType = Record<TypeRole, TypographyStyle>;

declare module "@mui/material/styles" {
  interface Palette extends OwnColors {}
  interface PaletteOptions extends Partial<OwnColors> {}
  interface TypographyVariants extends OwnType {}
  interface TypographyVariantsOptions extends Partial<OwnType> {}
}

declare module "@mui/material/Typography" {
  interface TypographyPropsVariantOverrides extends Record<TypeRole, true> {
    h1: false;
    h2: false;
    h3: false;
    h4: false;
    h5: false;
    h6: false;
    subtitle1: false;
    subtitle2: false;
    body1: false;
    body2: false;
    button: false;
    caption: false;
    overline: false;
  }
}

declare module "@mui/material/Switch" {
  interface SwitchPropsColorOverrides {
    alarm: true;
  }
}

declare module "@mui/material/Button" {
  interface ButtonPropsVariantOverrides {
    tonal: true;
  }
}
