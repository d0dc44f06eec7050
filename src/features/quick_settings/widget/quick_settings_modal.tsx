import EditIcon from "@mui/icons-material/EditRounded";
import Button from "@mui/material/Button";
import { Fragment, type ReactNode } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { Section } from "../../../core/widget/lists/section.tsx";
import { SheetHeader } from "../../../core/widget/sheets/sheet_header.tsx";
import { AppBasedRoutingSwitch } from "../../app_based_routing/widget/app_based_routing_section.tsx";
import { ChainQuickToggle } from "../../chain/widget/chain_quick_toggle.tsx";
import { KillSwitchQuickRow } from "../../kill_switch/widget/kill_switch_quick_row.tsx";
import { LanSharingPreferenceWidget } from "../../settings/widget/lan_sharing_preference_widget.tsx";
import { type QuickSettingsItem, quickSettingsItems } from "./quick_settings_items.tsx";
import { ServiceModeChoice } from "./service_mode_choice.tsx";
import { ToggleRow } from "./toggle_row.tsx";

const rows: Partial<Record<QuickSettingsItem, ReactNode>> = {
  mode: <ServiceModeChoice />,
  lan: <LanSharingPreferenceWidget showIcon={false} />,
  extra: <ChainQuickToggle type="extraSecurity" />,
  unblocker: <ChainQuickToggle type="unblocker" />,
  ipv6: <ToggleRow toggle="ipv6" />,
  apps: <AppBasedRoutingSwitch />,
};

/** The switches that people change often; which ones is their choice. */
export default function QuickSettingsModal() {
  const { home } = useTranslations().pages;
  const chosen = useWatch(Preferences.quickSettingsItems);
  const dialogs = useWatch(dialogNotifierProvider);
  return (
    <>
      <SheetHeader
        title={home.quickSettings}
        action={
          <Button
            startIcon={<EditIcon />}
            onClick={() => dialogs._show(() => import("./quick_settings_editor.tsx"), {})}
          >
            {home.quickSettingsCustomize}
          </Button>
        }
      />
      <Section>
        {quickSettingsItems
          .filter((item) => chosen.includes(item))
          .map((item) => (
            <Fragment key={item}>{rows[item]}</Fragment>
          ))}
        <KillSwitchQuickRow />
      </Section>
    </>
  );
}
