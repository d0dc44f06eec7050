/*
 * Shows the advanced settings, a single section with one link to the `filternet` page.
 */
import TroubleshootIcon from "@mui/icons-material/TroubleshootRounded";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { Section } from "../../../core/widget/lists/section.tsx";
import { PageScaffold } from "../../../core/widget/page_scaffold.tsx";
import { PageLink } from "../../common/widget/page_link.tsx";

export default function AdvancedPage() {
  // The link takes its title and subtitle from the texts of the page that it leads to; only the
  // heading belongs to the settings.
  const { settings, filternet } = useTranslations().pages;
  return (
    <PageScaffold title={settings.advanced.title}>
      <Section>
        <PageLink
          route="filternet"
          icon={<TroubleshootIcon />}
          title={filternet.title}
          subtitle={filternet.entrySubtitle}
        />
      </Section>
    </PageScaffold>
  );
}
