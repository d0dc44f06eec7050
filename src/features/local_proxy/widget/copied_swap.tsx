import Box from "@mui/material/Box";
import { useTranslations } from "../../../core/localization/use_translations.ts";

interface Props {
  label: string;
  isCopied: boolean;
}

/** A label that gives way to "Copied" for a moment, in the room of the longer of the two. */
export function CopiedSwap({ label, isCopied }: Props) {
  const { copied } = useTranslations().dialogs.qrCode;
  return (
    <Box component="span" sx={{ display: "inline-grid", "& > *": { gridArea: "1 / 1", transition: "200ms linear" } }}>
      <Box component="span" aria-hidden={isCopied} sx={isCopied ? { opacity: 0, translate: "0 -40%" } : undefined}>
        {label}
      </Box>
      <Box
        component="span"
        role="status"
        sx={{ color: "success.main", ...(!isCopied && { opacity: 0, translate: "0 40%" }) }}
      >
        <span aria-hidden={!isCopied}>{copied}</span>
      </Box>
    </Box>
  );
}
