import BlockIcon from "@mui/icons-material/BlockRounded";
import DirectIcon from "@mui/icons-material/CallMadeRounded";
import CopyIcon from "@mui/icons-material/ContentCopyRounded";
import DeleteIcon from "@mui/icons-material/DeleteOutlineRounded";
import LockIcon from "@mui/icons-material/LockOutlined";
import MoreVertIcon from "@mui/icons-material/MoreVertRounded";
import ProxyIcon from "@mui/icons-material/VpnLockRounded";
import Box from "@mui/material/Box";
import IconButton from "@mui/material/IconButton";
import Switch from "@mui/material/Switch";
import Typography from "@mui/material/Typography";
import { type KeyboardEvent, type ReactNode, useRef } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import { useRouter } from "../../../core/router/go_router_notifer.ts";
import { useContainer, useListen, useWatch } from "../../../core/state/react.tsx";
import { color, surface } from "../../../core/theme/css_colors.ts";
import { longPress } from "../../../core/widget/focus/long_press.ts";
import { TapRow } from "../../../core/widget/lists/tap_row.tsx";
import { AdaptiveMenu, type AdaptiveMenuItem } from "../../../core/widget/sheets/adaptive_menu.tsx";
import { Outbound, type Rule } from "../../../korvanecore/generated/config/route_rule_pb.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { rulesNotifierProvider } from "../data/rules_notifier.ts";
import { BuiltinRule } from "../model/builtin_rule.ts";
import { choiceName } from "../model/choice_name.ts";
import { ruleDetails } from "../model/rule_details.ts";
import { SettingDetailChips } from "./setting_detail_chips.tsx";
import { usePageAction } from "./use_page_action.ts";

const looks = {
  proxy: { Icon: ProxyIcon, color: "primary.main" },
  direct: { Icon: DirectIcon, color: "success.main" },
  direct_with_fragment: { Icon: DirectIcon, color: "success.main" },
  block: { Icon: BlockIcon, color: "error.main" },
};

/** Where a rule sends which traffic, and whether it is on. */
export function RuleTile({ rule, dragHandle }: { rule: Rule; dragHandle: ReactNode }) {
  const t = useTranslations();
  const { routeRule } = t.pages.settings.routing;
  const app = useContainer();
  const router = useRouter();
  const run = usePageAction();
  const region = useWatch(ConfigOptions.region);
  const menuButton = useRef<HTMLButtonElement>(null);
  const details = useRef<HTMLElement>(null);
  useListen(rulesNotifierProvider, () => details.current?.scrollTo({ left: 0 }));
  const { listOrder = 0, enabled = false } = rule;
  const builtin = BuiltinRule.of(rule);
  const title = builtin ? BuiltinRule.present(builtin, t, region) : (rule.name ?? "");
  const outbound = choiceName(Outbound, rule.outbound ?? Outbound.proxy) ?? "proxy";
  const look = looks[outbound];
  const rules = () => app.read(rulesNotifierProvider.notifier);
  const open = (orderId: number) => router.go("rule", { orderId: `${orderId}` });
  const openMenu = () => menuButton.current?.click();

  const remove = async () => {
    const { title, msg } = t.dialogs.confirmation.routeRule.delete;
    const question = { title, message: msg({ rulename: rule.name ?? "" }), positiveBtnTxt: t.common.delete };
    if (await app.read(dialogNotifierProvider).showConfirmation(question)) await rules().deleteRule(listOrder);
  };
  const duplicateItem: AdaptiveMenuItem = {
    title: routeRule.duplicate,
    icon: <CopyIcon />,
    onTap: () =>
      run(
        () => rules().duplicateRule(listOrder, title),
        (copy) => copy !== null && open(copy),
      ),
  };
  const deleteItem: AdaptiveMenuItem = { title: routeRule.delete, icon: <DeleteIcon />, onTap: remove };
  return (
    <TapRow
      label={title}
      onTap={() => open(listOrder)}
      onLongPress={openMenu}
      onKeyDown={(event) => details.current && scrollByKey(details.current, event)}
      sx={{ ...surface(color.card), flexWrap: "wrap", py: 1, pr: 1, borderRadius: 4 }}
    >
      {dragHandle}
      <Box sx={{ flex: "1 1 0", minWidth: 0 }}>
        <Typography variant="labelMedium" sx={{ display: "flex", alignItems: "center", gap: 0.5, color: look.color }}>
          <look.Icon data-directed sx={{ fontSize: 16 }} />
          {routeRule.rule.outbound[outbound]}
          {builtin && <LockIcon sx={{ fontSize: 16, color: "onSurfaceVariant" }} />}
        </Typography>
        <Typography variant="bodyLarge" component="h2" dir="auto" sx={{ textAlign: "left", overflowWrap: "anywhere" }}>
          {title}
        </Typography>
      </Box>
      <AdaptiveMenu
        items={builtin ? [duplicateItem] : [duplicateItem, deleteItem]}
        builder={(toggle) => (
          <IconButton ref={menuButton} onClick={toggle} aria-label={`${t.common.showMore} ${title}`}>
            <MoreVertIcon />
          </IconButton>
        )}
      />
      <Switch
        checked={enabled}
        onChange={(_, isOn) => rules().updateEnabled(isOn, listOrder)}
        slotProps={{ input: { "aria-label": title } }}
      />
      {/* Almost from edge to edge, where the row's ring is. */}
      <Box sx={{ flexBasis: "100%", minWidth: 0, ml: 0.5, mr: -0.5 }}>
        {/* A finger has to reach it for scrolling, so it takes the row's taps too. */}
        <Box
          onClick={() => open(listOrder)}
          {...longPress(openMenu)}
          sx={{ position: "relative", pointerEvents: "auto", cursor: "pointer" }}
        >
          <SettingDetailChips ref={details} details={ruleDetails(rule, t)} sx={{ pl: 5.5, pr: 1.5 }} />
        </Box>
      </Box>
    </TapRow>
  );
}

/** Left and Right show the rest of the line before they leave the row. */
function scrollByKey(line: HTMLElement, event: KeyboardEvent) {
  const step = { ArrowLeft: -1, ArrowRight: 1 }[event.key];
  if (!step) return;
  const before = line.scrollLeft;
  line.scrollBy({ left: step * 0.8 * line.clientWidth });
  if (line.scrollLeft !== before) event.preventDefault();
}
