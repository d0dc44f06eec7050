import ExpandLessIcon from "@mui/icons-material/ExpandLessRounded";
import ExpandMoreIcon from "@mui/icons-material/ExpandMoreRounded";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import Typography from "@mui/material/Typography";
import { useTranslations } from "../../../../core/localization/use_translations.ts";

interface Props {
  count: number;
  isOpen: boolean;
  onToggle: () => void;
}

export function RestingProxiesHeader({ count, isOpen, onToggle }: Props) {
  const { restingHide, restingShow, restingHint } = useTranslations().pages.proxies.keepTop;
  return (
    <Box sx={{ py: 1 }}>
      <Button aria-expanded={isOpen} startIcon={isOpen ? <ExpandLessIcon /> : <ExpandMoreIcon />} onClick={onToggle}>
        {isOpen ? restingHide : restingShow({ n: count })}
      </Button>
      {isOpen && (
        <Typography variant="bodySmall" color="textSecondary" sx={{ px: 1.5, pb: 1 }}>
          {restingHint}
        </Typography>
      )}
    </Box>
  );
}
