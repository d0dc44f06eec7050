/*
 * Lets the user edit the remote and the direct DNS address, both written through preference-bound
 * input rows. Watched settings shape the hints around them: the region supplies a suggestion for
 * the direct address, and a suspended remote address gets a note in its row.
 */
import DnsIcon from "@mui/icons-material/DnsOutlined";
import PublicIcon from "@mui/icons-material/PublicRounded";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { Section } from "../../../core/widget/lists/section.tsx";
import { PageScaffold } from "../../../core/widget/page_scaffold.tsx";
import { InputPreferenceWidget } from "../../common/widget/input_preference_widget.tsx";
import { ConfigOptions } from "../data/config_options.ts";
import { directDnsOf } from "../data/option_table.ts";

export default function DnsOptionsPage() {
  const { dns: t, inbound } = useTranslations().pages.settings;
  // Where the region's address is itself "local", the Set below folds both suggestions into one.
  const directDns = directDnsOf(useWatch(ConfigOptions.region));
  const { remoteDnsAddress, directDnsAddress } = ConfigOptions;
  const nothingGetsOut = useWatch(ConfigOptions.nothingGetsOut);
  // nothingGetsOut is watched on its own line because a hook behind && would be skipped whenever
  // the address is not "local", and the hook order would change between renders.
  const isSuspended = useWatch(remoteDnsAddress) === "local" && nothingGetsOut;
  return (
    <PageScaffold title={t.title}>
      <Section>
        <InputPreferenceWidget
          icon={<PublicIcon />}
          title={t.remoteDns}
          preference={remoteDnsAddress}
          subtitle={isSuspended && inbound.excludedRanges.offByKillSwitch}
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
