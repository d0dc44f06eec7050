import MoreVertIcon from "@mui/icons-material/MoreVertRounded";
import IconButton from "@mui/material/IconButton";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import { useContainer, useWatch } from "../../../core/state/react.tsx";
import { AdaptiveMenu } from "../../../core/widget/sheets/adaptive_menu.tsx";
import { rulesNotifierProvider } from "../data/rules_notifier.ts";
import { rulesExchangeProvider } from "../notifier/rules_exchange.ts";

/** Takes all rules in and out, and back to the built-in ones. */
export function RulesMenu() {
  const { common, pages } = useTranslations();
  const { title, routeRule } = pages.settings.routing;
  const { options } = routeRule;
  const app = useContainer();
  const exchange = useWatch(rulesExchangeProvider);
  const canRead = useWatch(rulesNotifierProvider, (rules) => "value" in rules);
  const reset = async () => {
    const question = { title, message: options.reset, positiveBtnTxt: common.reset };
    if (await app.read(dialogNotifierProvider).showConfirmation(question))
      await app.read(rulesNotifierProvider.notifier).resetRules();
  };
  const exportItems = [
    { title: options.export.clipboard, onTap: () => exchange.exportJsonToClipboard() },
    { title: options.export.file, dividerAfter: true, onTap: () => exchange.saveRulesAsJsonFile() },
  ];
  return (
    <AdaptiveMenu
      items={[
        { title: options.import.clipboard, onTap: () => exchange.importRulesFromClipboard() },
        { title: options.import.file, dividerAfter: true, onTap: () => exchange.importRulesFromJsonFile() },
        ...(canRead ? exportItems : []),
        { title: options.reset, onTap: reset },
      ]}
      builder={(toggle) => (
        <IconButton edge="end" onClick={toggle} aria-label={common.showMore}>
          <MoreVertIcon />
        </IconButton>
      )}
    />
  );
}
