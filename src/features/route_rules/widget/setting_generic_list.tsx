import OpenInFullIcon from "@mui/icons-material/OpenInFullRounded";
import IconButton from "@mui/material/IconButton";
import Tooltip from "@mui/material/Tooltip";
import type { ReactNode } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { SettingRow } from "../../../core/widget/lists/setting_row.tsx";
import type { Rule } from "../../../korvanecore/generated/config/route_rule_pb.ts";
import { installedAppsProvider } from "../../app_based_routing/data/installed_apps.ts";
import { AppIcon } from "../../app_based_routing/widget/app_icon.tsx";
import { RuleEnum } from "../model/rule_enum.ts";
import { shortenRuleSetUrl } from "../model/shorten_rule_set_url.ts";
import { SettingDetailChips } from "./setting_detail_chips.tsx";

interface Props {
  rule: Rule;
  ruleEnum: RuleEnum;
  warning?: ReactNode;
  /** Left out where the list can only be read. */
  onEdit?: (() => void) | undefined;
}

/** A list of a rule: how long it is, and how it begins. */
export function SettingGenericList({ rule, ruleEnum, warning, onEdit }: Props) {
  const t = useTranslations();
  const dialogs = useWatch(dialogNotifierProvider);
  const title = RuleEnum.present(ruleEnum, t);
  const values = rule[RuleEnum.fieldOf(ruleEnum)];
  const isApps = ruleEnum === "packageName";
  const apps = useWatch(installedAppsProvider, ({ value }) => (isApps && value) || []);
  const details = values.map((value) => {
    const app = apps.find(({ packageName }) => packageName === value);
    if (app) return { text: app.name, picture: <AppIcon packageName={value} size={16} /> };
    return { text: isApps || ruleEnum === "ruleSet" ? shortenRuleSetUrl(value) : value };
  });
  const isEmpty = values.length === 0;
  const showAll = () => void dialogs._show(() => import("./rule_values_dialog.tsx"), { title, values, isApps });
  const showAllButton = (
    <Tooltip key="all" title={t.common.showMore}>
      <IconButton onClick={showAll}>
        <OpenInFullIcon fontSize="small" />
      </IconButton>
    </Tooltip>
  );
  return (
    <SettingRow
      kind="input"
      overline={warning}
      title={isEmpty ? title : `${title} (${values.length})`}
      value={isEmpty ? "0" : <SettingDetailChips details={details} />}
      buttons={isEmpty || !onEdit ? [] : [showAllButton]}
      onClick={onEdit ?? (isEmpty ? () => {} : showAll)}
    />
  );
}
