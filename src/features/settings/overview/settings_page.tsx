/*
 * Lists the way into the settings pages, grouped in three sections, with the kill switch placed
 * among the links. Some subtitles are drawn from live state, so the user can read the current
 * default proxy and service mode without opening the page behind them. Two conditions shape the
 * list: the chain link is disabled while there is no profile, and logs and about appear on mobile
 * layouts. The component stores nothing itself; it watches providers and hands the results to the
 * links.
 */
import AltRouteIcon from "@mui/icons-material/AltRouteRounded";
import BoltIcon from "@mui/icons-material/BoltOutlined";
import BuildIcon from "@mui/icons-material/BuildOutlined";
import CallSplitIcon from "@mui/icons-material/CallSplitRounded";
import DescriptionIcon from "@mui/icons-material/DescriptionOutlined";
import DevicesIcon from "@mui/icons-material/DevicesRounded";
import DnsIcon from "@mui/icons-material/DnsOutlined";
import InfoIcon from "@mui/icons-material/InfoOutlined";
import InputIcon from "@mui/icons-material/InputRounded";
import LinkIcon from "@mui/icons-material/LinkRounded";
import TuneIcon from "@mui/icons-material/TuneRounded";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { isMobileBreakpointProvider } from "../../../core/router/adaptive_layout/active_breakpoint_notifier.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { Section } from "../../../core/widget/lists/section.tsx";
import { PageScaffold } from "../../../core/widget/page_scaffold.tsx";
import { DefaultProxy } from "../../../singbox/model/default_proxy.ts";
import { ServiceMode } from "../../../singbox/model/service_mode.ts";
import { PageLink } from "../../common/widget/page_link.tsx";
import { KillSwitchSection } from "../../kill_switch/widget/kill_switch_section.tsx";
import { hasAnyProfileProvider } from "../../profile/data/active_profile.ts";
import { ConfigOptions } from "../data/config_options.ts";
import { OptionsMenu } from "../widget/options_menu.tsx";

export default function SettingsPage() {
  const t = useTranslations();
  const { settings, logs, about } = t.pages;
  // Compares with false on purpose. While the answer is still loading the value is undefined, and
  // undefined === false gives false, so the chain link stays usable instead of flashing as
  // disabled. A plain negation would treat "not known yet" like "no profile". The same flag swaps
  // the subtitle for one that tells the user why the link is disabled.
  const hasNoProfile = useWatch(hasAnyProfileProvider, ({ value }) => value === false);
  // Several useWatch calls stand inside the markup below. That works because they run on each
  // render: the breakpoint is watched to the left of its &&, and the others are plain arguments of
  // subtitles. Put behind a condition they would break React's rule of a fixed hook order. The
  // inbound subtitle uses serviceModeInUse, so under the kill switch it names the mode that is in
  // force and not the one the user chose.
  return (
    <PageScaffold title={settings.title} actions={<OptionsMenu />}>
      <Section>
        <PageLink route="general" icon={<TuneIcon />} title={settings.general.title} />
        <PageLink
          route="subscriptionOptions"
          icon={<DevicesIcon />}
          title={settings.subscription.title}
          subtitle={settings.subscription.subtitle}
        />
      </Section>
      <Section>
        <PageLink
          route="chainOptions"
          icon={<LinkIcon />}
          title={settings.chain.title}
          subtitle={hasNoProfile ? settings.chain.needProfile : settings.chain.subtitle}
          disabled={hasNoProfile}
        />
        <KillSwitchSection />
        <PageLink
          route="autoSelect"
          icon={<BoltIcon />}
          title={settings.autoSelect.title}
          subtitle={DefaultProxy.present(useWatch(ConfigOptions.defaultProxy), t)}
        />
        <PageLink route="routingOptions" icon={<AltRouteIcon />} title={settings.routing.title} />
        <PageLink route="dnsOptions" icon={<DnsIcon />} title={settings.dns.title} />
        <PageLink
          route="inboundOptions"
          icon={<InputIcon data-directed />}
          title={settings.inbound.title}
          subtitle={ServiceMode.present(useWatch(ConfigOptions.serviceModeInUse), t)}
        />
        <PageLink route="tlsTricks" icon={<CallSplitIcon />} title={settings.tlsTricks.title} />
      </Section>
      <Section>
        <PageLink
          route="advanced"
          icon={<BuildIcon />}
          title={settings.advanced.title}
          subtitle={settings.advanced.subtitle}
        />
        {/* Wider layouts have them beside the page. */}
        {useWatch(isMobileBreakpointProvider) && (
          <>
            <PageLink route="logs" icon={<DescriptionIcon />} title={logs.title} />
            <PageLink route="about" icon={<InfoIcon />} title={about.title} />
          </>
        )}
      </Section>
    </PageScaffold>
  );
}
