import CallSplitIcon from "@mui/icons-material/CallSplitRounded";
import StraightenIcon from "@mui/icons-material/StraightenRounded";
import TimerIcon from "@mui/icons-material/TimerOutlined";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { Section } from "../../../core/widget/lists/section.tsx";
import { PageScaffold } from "../../../core/widget/page_scaffold.tsx";
import { InputPreferenceWidget } from "../../common/widget/input_preference_widget.tsx";
import { SwitchPreferenceWidget } from "../../common/widget/switch_preference_widget.tsx";
import { ConfigOptions } from "../data/config_options.ts";

export default function TlsTricksPage() {
  const t = useTranslations().pages.settings.tlsTricks;
  const { enableFragment, fragmentSize, fragmentSleep } = ConfigOptions;
  return (
    <PageScaffold title={t.title}>
      <Section>
        <SwitchPreferenceWidget icon={<CallSplitIcon />} title={t.enable} preference={enableFragment} />
        {/* Always there to change: rules and profiles use them, too. */}
        <InputPreferenceWidget icon={<StraightenIcon />} title={t.size} preference={fragmentSize} />
        <InputPreferenceWidget icon={<TimerIcon />} title={t.sleep} preference={fragmentSleep} />
      </Section>
    </PageScaffold>
  );
}
