/*
 * Shows what the app tells subscription servers about itself: the user agent and the device ID,
 * with switches for sending the ID and for making it unique. Rows bound to preferences store their
 * own changes, while the page watches a few of the same values to pick hints and to disable what
 * has no effect. A last row copies the app's public key and appears once that key is available.
 */
import BadgeIcon from "@mui/icons-material/BadgeOutlined";
import FingerprintIcon from "@mui/icons-material/FingerprintRounded";
import KeyIcon from "@mui/icons-material/KeyRounded";
import PhonelinkIcon from "@mui/icons-material/PhonelinkRounded";
import ShuffleIcon from "@mui/icons-material/ShuffleRounded";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { appInfoProvider } from "../../../core/model/app_info_provider.ts";
import { jsonExporterProvider } from "../../../core/notification/json_exporter.ts";
import { requireValue } from "../../../core/state/async_value.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { Section } from "../../../core/widget/lists/section.tsx";
import { SettingRow } from "../../../core/widget/lists/setting_row.tsx";
import { PageScaffold } from "../../../core/widget/page_scaffold.tsx";
import { InputPreferenceWidget } from "../../common/widget/input_preference_widget.tsx";
import { SwitchPreferenceWidget } from "../../common/widget/switch_preference_widget.tsx";
import { SubscriptionPreferences } from "../../profile/data/subscription_preferences.ts";
import { publicKeyProvider } from "../notifier/public_key_provider.ts";

export default function SubscriptionPage() {
  const { settings, profiles } = useTranslations().pages;
  const t = settings.general;
  // Used for display alone: when the stored text is empty or just spaces, the row shows the
  // default wording with this user agent filled in. The preference itself is not changed by that,
  // so the row goes on following the app's own value.
  const { userAgent } = useWatch(appInfoProvider, requireValue);
  // Chooses between two explanations under the device ID. The switch behind it is disabled while
  // sending is off, but it keeps its value, so the hint still follows it and the ID can still be
  // edited.
  const isUnique = useWatch(SubscriptionPreferences.uniqueHwid);
  // Missing while the key is loading or could not be had, in which case the row is left out. The
  // click handler can therefore count on a key being there to copy.
  const publicKey = useWatch(publicKeyProvider, ({ value }) => value);
  const exporter = useWatch(jsonExporterProvider);
  return (
    <PageScaffold title={settings.subscription.title}>
      <Section>
        <InputPreferenceWidget
          icon={<BadgeIcon />}
          title={t.subscriptionUserAgent}
          preference={SubscriptionPreferences.userAgent}
          present={(text) => text.trim() || t.subscriptionUserAgentDefault({ userAgent })}
        />
        <SwitchPreferenceWidget
          icon={<PhonelinkIcon />}
          title={t.sendHwid}
          subtitle={t.sendHwidMsg}
          preference={SubscriptionPreferences.sendHwid}
        />
        <SwitchPreferenceWidget
          icon={<ShuffleIcon />}
          title={t.uniqueHwid}
          subtitle={t.uniqueHwidMsg}
          preference={SubscriptionPreferences.uniqueHwid}
          disabled={!useWatch(SubscriptionPreferences.sendHwid)}
        />
        <InputPreferenceWidget
          icon={<FingerprintIcon />}
          title={t.hwid}
          subtitle={isUnique ? t.hwidMsg : t.hwidAsIsMsg}
          preference={SubscriptionPreferences.hwid}
          canCopy
        />
        {publicKey && (
          <SettingRow
            kind="action"
            icon={<KeyIcon />}
            title={profiles.protection.publicKey}
            subtitle={profiles.protection.publicKeyMsg}
            onClick={() => exporter.copy("public key", publicKey)}
          />
        )}
      </Section>
    </PageScaffold>
  );
}
