import AltRouteIcon from "@mui/icons-material/AltRouteRounded";
import AppsIcon from "@mui/icons-material/AppsRounded";
import LanguageIcon from "@mui/icons-material/LanguageRounded";
import LanIcon from "@mui/icons-material/LanRounded";
import OpenInNewIcon from "@mui/icons-material/OpenInNewRounded";
import PhonelinkLockIcon from "@mui/icons-material/PhonelinkLockRounded";
import TouchAppIcon from "@mui/icons-material/TouchAppRounded";
import TuneIcon from "@mui/icons-material/TuneRounded";
import VpnLockIcon from "@mui/icons-material/VpnLockRounded";
import WaterDropIcon from "@mui/icons-material/WaterDropOutlined";
import WifiOffIcon from "@mui/icons-material/WifiOffRounded";
import Box from "@mui/material/Box";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { useContainer, useWatch } from "../../../core/state/react.tsx";
import { useMutation } from "../../../core/utils/async/use_mutation.ts";
import { Section } from "../../../core/widget/lists/section.tsx";
import { SettingRow } from "../../../core/widget/lists/setting_row.tsx";
import { PageScaffold } from "../../../core/widget/page_scaffold.tsx";
import { PageLink } from "../../common/widget/page_link.tsx";
import { SwitchPreferenceWidget } from "../../common/widget/switch_preference_widget.tsx";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { appsAroundVpnProvider } from "../notifier/apps_around_vpn.ts";
import { setKillSwitchAllowLan, setKillSwitchCustomRouting } from "../notifier/set_kill_switch.ts";
import { KillSwitchHero } from "../widget/kill_switch_hero.tsx";
import { KillSwitchPoint } from "../widget/kill_switch_point.tsx";

export default function KillSwitchPage() {
  const t = useTranslations().pages.killSwitch;
  const app = useContainer();
  const { start } = useMutation();
  const hasCustomRouting = useWatch(ConfigOptions.killSwitchCustomRouting);
  const appsAroundVpn = useWatch(appsAroundVpnProvider);
  const openVpnSettings = () =>
    app
      .read(platformProvider)
      .channels.invoke("com.korvane.app/platform", "open_vpn_settings")
      .catch(() => {});
  return (
    <PageScaffold title={t.title}>
      <KillSwitchHero />
      <Section title={t.how.title}>
        <Box sx={{ display: "grid", gap: 1.5, p: 2 }}>
          {hasCustomRouting && appsAroundVpn ? (
            <KillSwitchPoint icon={<AppsIcon color="error" />}>{appsAroundVpn}</KillSwitchPoint>
          ) : (
            <KillSwitchPoint icon={<VpnLockIcon color="error" />}>{t.how.vpn}</KillSwitchPoint>
          )}
          <KillSwitchPoint icon={<LanguageIcon color="error" />}>
            {hasCustomRouting ? t.how.customRouting : t.how.region}
          </KillSwitchPoint>
          <KillSwitchPoint icon={<WifiOffIcon color="error" />}>{t.how.drop}</KillSwitchPoint>
        </Box>
      </Section>
      <Section title={t.options}>
        <SettingRow
          kind="switch"
          switchColor="alarm"
          icon={<LanIcon />}
          title={t.allowLan}
          subtitle={t.allowLanSubtitle}
          checked={useWatch(ConfigOptions.killSwitchAllowLan)}
          onChange={(isOn) => setKillSwitchAllowLan(app, isOn)}
        />
        <SettingRow
          kind="switch"
          switchColor="alarm"
          icon={<AltRouteIcon />}
          title={t.customRouting}
          subtitle={t.customRoutingSubtitle}
          checked={hasCustomRouting}
          onChange={(isOn) => start(() => setKillSwitchCustomRouting(app, isOn))}
        />
        <SwitchPreferenceWidget
          switchColor="alarm"
          icon={<TouchAppIcon />}
          title={t.hold}
          subtitle={t.holdSubtitle}
          preference={ConfigOptions.killSwitchHold}
        />
        <SwitchPreferenceWidget
          switchColor="alarm"
          icon={<TuneIcon />}
          title={t.quick}
          subtitle={t.quickSubtitle}
          preference={ConfigOptions.killSwitchInQuickSettings}
        />
        <SettingRow
          kind="action"
          icon={<PhonelinkLockIcon />}
          title={t.alwaysOn}
          subtitle={t.alwaysOnSubtitle}
          picture={<OpenInNewIcon data-directed color="action" />}
          onClick={openVpnSettings}
        />
      </Section>
      <Section>
        <PageLink
          route="leakTest"
          icon={<WaterDropIcon color="primary" />}
          title={t.leakTest}
          subtitle={t.leakTestSubtitle}
        />
      </Section>
    </PageScaffold>
  );
}
