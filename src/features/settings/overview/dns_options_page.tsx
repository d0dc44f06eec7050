import DnsIcon from "@mui/icons-material/DnsOutlined";
import PublicIcon from "@mui/icons-material/PublicRounded";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { Section } from "../../../core/widget/lists/section.tsx";
import { PageScaffold } from "../../../core/widget/page_scaffold.tsx";
import { ConfigOptions } from "../data/config_options.ts";
import { directDnsOf } from "../data/option_table.ts";
import { InputPreferenceWidget } from "../widget/input_preference_widget.tsx";

export default function DnsOptionsPage() {
  const t = useTranslations().pages.settings.dns;
  const directDns = directDnsOf(useWatch(ConfigOptions.region));
  const { remoteDnsAddress, directDnsAddress } = ConfigOptions;
  return (
    <PageScaffold title={t.title}>
      <Section>
        <InputPreferenceWidget
          icon={<PublicIcon />}
          title={t.remoteDns}
          preference={remoteDnsAddress}
          suggestions={[remoteDnsAddress.entry.defaultValue]}
        />
        <InputPreferenceWidget
          icon={<DnsIcon />}
          title={t.directDns}
          preference={directDnsAddress}
          suggestions={[...new Set([directDns, "local"])]}
        />
      </Section>
    </PageScaffold>
  );
}
