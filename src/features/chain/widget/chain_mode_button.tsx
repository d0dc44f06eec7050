import ArrowDropDownIcon from "@mui/icons-material/ArrowDropDownRounded";
import Button from "@mui/material/Button";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { CustomTextScroll } from "../../../core/widget/motion/custom_text_scroll.tsx";
import { ChainMode } from "../../../singbox/model/chain_mode.ts";
import { ChainType } from "../../../singbox/model/chain_type.ts";
import { ChainModeIcon } from "./chain_mode_icon.tsx";
import { ChainModeMenu } from "./chain_mode_menu.tsx";
import { useChainHop } from "./use_chain_hop.ts";

/** A pill that shows a hop's engine and lets the user choose another one. */
export function ChainModeButton({ type }: { type: ChainType }) {
  const t = useTranslations();
  const { isOn, mode } = useChainHop(type);
  const label = isOn ? ChainMode.present(mode, t) : t.pages.settings.chain.quick.off;
  return (
    <ChainModeMenu
      type={type}
      builder={(toggle) => (
        <Button
          variant="tonal"
          onClick={toggle}
          aria-label={`${ChainType.present(type, t)}: ${label}`}
          aria-haspopup="menu"
          sx={[pill, isOn && { bgcolor: "primaryContainer", color: "onPrimaryContainer" }]}
        >
          {isOn && <ChainModeIcon mode={mode} size={16} />}
          <CustomTextScroll variant="inherit">{label}</CustomTextScroll>
          <ArrowDropDownIcon fontSize="small" />
        </Button>
      )}
    />
  );
}

const pill = {
  gap: 0.5,
  minWidth: 0,
  maxWidth: "100%",
  minHeight: 32,
  py: 0.5,
  pl: 1.5,
  pr: 1,
  typography: "labelMedium",
  "&::after": { inset: "-8px 0" }, // 48 for the finger
};
