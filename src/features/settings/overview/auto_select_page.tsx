/*
 * Offers the goals as one group of radio rows with notes below. The checked row follows the stored
 * option, while a tap goes to the notifier of the outbounds. The page keeps no choice of its own,
 * so the mark moves only when the option has changed.
 */
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { Section } from "../../../core/widget/lists/section.tsx";
import { SettingRow } from "../../../core/widget/lists/setting_row.tsx";
import { PageScaffold } from "../../../core/widget/page_scaffold.tsx";
import { PageNotes } from "../../../core/widget/text/page_notes.tsx";
import { DefaultProxy } from "../../../singbox/model/default_proxy.ts";
import { mainOutboundsNotifierProvider } from "../../proxy/notifier/main_outbounds_notifier.ts";
import { ConfigOptions } from "../data/config_options.ts";

/** The goal by which the core picks a proxy. */
export default function AutoSelectPage() {
  const t = useTranslations();
  const { autoSelect } = t.pages.settings;
  // Needed just for its method; the proxies themselves are not read here.
  const outbounds = useWatch(mainOutboundsNotifierProvider.notifier);
  // One row is checked as long as this is among `DefaultProxy.values`, since each goal is compared
  // with it.
  const chosen = useWatch(ConfigOptions.defaultProxy);
  return (
    <PageScaffold title={autoSelect.title}>
      <Section title={autoSelect.goal} role="radiogroup">
        {DefaultProxy.values.map((goal) => (
          <SettingRow
            key={goal}
            kind="radio"
            title={DefaultProxy.present(goal, t)}
            subtitle={DefaultProxy.describe(goal, t)}
            checked={goal === chosen}
            onClick={() => outbounds.chooseAutoMode(goal)}
          />
        ))}
      </Section>
      <PageNotes notes={[autoSelect.jitterNote, autoSelect.manualNote]} />
    </PageScaffold>
  );
}
