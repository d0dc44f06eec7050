import ArrowIcon from "@mui/icons-material/ArrowDropDownRounded";
import ButtonBase from "@mui/material/ButtonBase";
import { useTranslations } from "../../../../core/localization/use_translations.ts";
import { useWatch } from "../../../../core/state/react.tsx";
import { AdaptiveMenu } from "../../../../core/widget/sheets/adaptive_menu.tsx";
import { DefaultProxy } from "../../../../singbox/model/default_proxy.ts";
import { mainOutboundsNotifierProvider } from "../../notifier/main_outbounds_notifier.ts";

/** Names the goal by which the core picks the proxy, and lets the user choose another. */
export function StrategyChip({ goal }: { goal: DefaultProxy }) {
  const t = useTranslations();
  const outbounds = useWatch(mainOutboundsNotifierProvider.notifier);
  const items = DefaultProxy.values.map((choice) => ({
    title: DefaultProxy.present(choice, t),
    subtitle: DefaultProxy.describe(choice, t),
    isSelected: choice === goal,
    onTap: () => void outbounds.chooseAutoMode(choice),
  }));
  return (
    <AdaptiveMenu
      items={items}
      builder={(toggle, isOpen) => (
        <ButtonBase
          aria-haspopup="menu"
          aria-expanded={isOpen}
          onClick={toggle}
          sx={{
            minWidth: 0,
            minHeight: 24,
            pl: 1,
            borderRadius: 2,
            typography: "labelLarge",
            bgcolor: "secondaryContainer",
            color: "onSecondaryContainer",
            "&::after": { content: '""', position: "absolute", inset: "-14px 0 -2px" }, // for the finger
          }}
        >
          {DefaultProxy.present(goal, t)}
          <ArrowIcon fontSize="small" />
        </ButtonBase>
      )}
    />
  );
}
