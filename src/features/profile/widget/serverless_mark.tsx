import BoltIcon from "@mui/icons-material/BoltRounded";
import Box from "@mui/material/Box";
import Tooltip from "@mui/material/Tooltip";
import { useTranslations } from "../../../core/localization/use_translations.ts";

export function ServerlessMark() {
  const { serverless, serverlessHint } = useTranslations().pages.profiles;
  return (
    <Tooltip title={serverlessHint}>
      <Box component="span" sx={pill}>
        <BoltIcon sx={{ fontSize: 12 }} />
        {serverless}
      </Box>
    </Tooltip>
  );
}

const pill = {
  flex: "none",
  display: "flex",
  alignItems: "center",
  gap: 0.25,
  px: 0.75,
  py: 0.25,
  border: 1,
  borderColor: "tertiary",
  borderRadius: 2,
  color: "tertiary",
  typography: "labelSmall",
};
