/*
 * Collects the settings for the tunnel, the local proxy and sharing over the LAN, in three
 * sections. The tunnel rows give way to the kill switch: while it is on they are disabled and show
 * what is in force, with the user's stored choices left untouched beneath. The local proxy rows
 * hang on the switch for the mixed port in the same way. Both groups watch their preferences
 * directly, so a change made elsewhere redraws them without passing through the page component.
 */
import AltRouteIcon from "@mui/icons-material/AltRouteRounded";
import LockIcon from "@mui/icons-material/LockOutlined";
import LoginIcon from "@mui/icons-material/LoginRounded";
import NumbersIcon from "@mui/icons-material/NumbersRounded";
import RemoveRoadIcon from "@mui/icons-material/RemoveRoadRounded";
import ShieldIcon from "@mui/icons-material/ShieldOutlined";
import VpnLockIcon from "@mui/icons-material/VpnLockRounded";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { usePreference } from "../../../core/preferences/use_preference.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { Section } from "../../../core/widget/lists/section.tsx";
import { SettingRow } from "../../../core/widget/lists/setting_row.tsx";
import { PageScaffold } from "../../../core/widget/page_scaffold.tsx";
import { ServiceMode } from "../../../singbox/model/service_mode.ts";
import { ChoicePreferenceWidget } from "../../common/widget/choice_preference_widget.tsx";
import { InputPreferenceWidget } from "../../common/widget/input_preference_widget.tsx";
import { SwitchPreferenceWidget } from "../../common/widget/switch_preference_widget.tsx";
import { ConfigOptions } from "../data/config_options.ts";
import { LanSharingPreferenceWidget } from "../widget/lan_sharing_preference_widget.tsx";
import { ProxySecretTile } from "../widget/proxy_secret_tile.tsx";

/** How traffic enters the app. */
export default function InboundOptionsPage() {
  const t = useTranslations().pages.settings.inbound;
  return (
    <PageScaffold title={t.title}>
      <Section>
        <TunnelRows />
      </Section>
      <Section>
        <LocalProxyRows />
      </Section>
      <Section title={t.lanGroup}>
        <LanSharingPreferenceWidget showIcon />
        <InputPreferenceWidget
          icon={<NumbersIcon />}
          title={t.lanSharingPort}
          preference={ConfigOptions.lanSharingPort}
        />
        <ProxySecretTile />
      </Section>
    </PageScaffold>
  );
}

/** The kill switch holds all of them. */
function TunnelRows() {
  // Returns a fragment, so that the rows become direct children of the Section around them. The
  // same goes for LocalProxyRows.
  const t = useTranslations();
  const { inbound } = t.pages.settings;
  const dialogs = useWatch(dialogNotifierProvider);
  // Locking changes what is displayed and not what is stored. With "proxy" and a strict route of
  // false stored, the locked rows show the mode in use, taken from serviceModeInUse, and a checked
  // switch, from isStrict || isLocked. Once the kill switch is off the user's own values reappear,
  // as no row has overwritten them.
  const isLocked = useWatch(ConfigOptions.killSwitch);
  const [isStrict, storeStrict] = usePreference(ConfigOptions.strictRoute);
  const [ranges, storeRanges] = usePreference(ConfigOptions.excludedRanges);
  // The dialog works on the ranges handed to it and gives back the whole new list, which is then
  // stored in one write. Its import sits inside a function, so rendering this page does not load
  // the dialog's module.
  const editRanges = async () => {
    const next = await dialogs._show(() => import("../widget/excluded_ranges_dialog.tsx"), { ranges });
    // No result means that nothing is to change. An empty list is truthy and does get stored, so a
    // user can remove the last range; the row then falls back to its text for none, because
    // joining an empty list gives an empty string.
    if (next) storeRanges(next);
  };
  return (
    <>
      <ChoicePreferenceWidget
        icon={<AltRouteIcon />}
        title={inbound.serviceMode}
        subtitle={isLocked ? t.pages.killSwitch.modeLocked : undefined}
        preference={ConfigOptions.serviceMode}
        selected={useWatch(ConfigOptions.serviceModeInUse)}
        choices={ServiceMode.choices}
        present={(mode) => ServiceMode.present(mode, t)}
        disabled={isLocked}
      />
      <SettingRow
        kind="switch"
        icon={<ShieldIcon />}
        title={inbound.strictRoute}
        checked={isStrict || isLocked}
        onChange={storeStrict}
        disabled={isLocked}
      />
      <SettingRow
        kind="input"
        icon={<RemoveRoadIcon />}
        title={inbound.excludedRanges.title}
        value={ranges.join(", ") || inbound.excludedRanges.none}
        subtitle={isLocked ? inbound.excludedRanges.offByKillSwitch : undefined}
        onClick={editRanges}
        disabled={isLocked}
      />
    </>
  );
}

function LocalProxyRows() {
  const t = useTranslations().pages.settings.inbound;
  // Turns off the port, VPN and password rows below the main switch. Their stored values stay as
  // they are and count again when the switch is turned back on.
  const isOff = !useWatch(ConfigOptions.enableMixedPort);
  const isOpenInVpn = useWatch(ConfigOptions.localProxyInVpn);
  // Reads the mode in use and not the chosen one, since the kill switch can make them differ. In
  // "tun" mode, with localProxyInVpn off, the main switch carries a note that the local proxy is
  // closed.
  const isVpn = useWatch(ConfigOptions.serviceModeInUse) === "tun";
  return (
    <>
      <SwitchPreferenceWidget
        icon={<LoginIcon data-directed />}
        title={t.localProxy}
        subtitle={isVpn && !isOpenInVpn ? t.closedInVpnLocal : undefined}
        preference={ConfigOptions.enableMixedPort}
      />
      <InputPreferenceWidget
        icon={<NumbersIcon />}
        title={t.mixedPort}
        preference={ConfigOptions.mixedPort}
        disabled={isOff}
      />
      <SwitchPreferenceWidget
        icon={<VpnLockIcon />}
        title={t.localProxyInVpn}
        subtitle={t.localProxyInVpnHint}
        preference={ConfigOptions.localProxyInVpn}
        disabled={isOff}
      />
      <SwitchPreferenceWidget
        icon={<LockIcon />}
        title={t.localProxyAuth}
        subtitle={t.localProxyAuthHint}
        preference={ConfigOptions.localProxyAuth}
        disabled={isOff}
      />
    </>
  );
}
