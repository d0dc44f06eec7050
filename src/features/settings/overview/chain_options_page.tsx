/*
 * Lays out the chain as a timeline of five levels. The two hops share one component for their rows
 * and differ only in the type they pass to it, while the main profile has a row of its own that
 * follows the active profile. The first and last levels have no options here.
 */
import AddIcon from "@mui/icons-material/AddRounded";
import IconButton from "@mui/material/IconButton";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { bottomSheetsNotifierProvider } from "../../../core/router/bottom_sheets/bottom_sheets_notifier.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { SettingRow } from "../../../core/widget/lists/setting_row.tsx";
import { PageScaffold } from "../../../core/widget/page_scaffold.tsx";
import { ChainTimeline } from "../../chain/widget/chain_timeline.tsx";
import { activeProfileProvider } from "../../profile/data/active_profile.ts";
import { ChainHopRows } from "../widget/chain_hop_rows.tsx";

/** The way that the traffic takes, with the options of each hop on it. */
export default function ChainOptionsPage() {
  // The levels stand in the order of the route, so moving one would show another way than the
  // traffic takes.
  return (
    <PageScaffold title={useTranslations().pages.settings.chain.title}>
      <ChainTimeline level="app" />
      <ChainTimeline level="extraSecurity">
        <ChainHopRows type="extraSecurity" />
      </ChainTimeline>
      <ChainTimeline level="mainProfile">
        <ActiveProfileRow />
      </ChainTimeline>
      <ChainTimeline level="unblocker">
        <ChainHopRows type="unblocker" />
      </ChainTimeline>
      <ChainTimeline level="filtering" />
    </PageScaffold>
  );
}

function ActiveProfileRow() {
  const { common, pages } = useTranslations();
  const sheets = useWatch(bottomSheetsNotifierProvider);
  // There are three cases: a profile gives its name, null means that there is none, and undefined,
  // with no value yet, becomes an empty text. As `??` lets an empty text through, the request to
  // add a profile does not flash up during loading.
  const name = useWatch(activeProfileProvider, ({ value }) => (value === null ? null : (value?.name ?? "")));
  const add = (
    <IconButton key="add" aria-label={common.add} onClick={() => sheets.showAddProfile()}>
      <AddIcon />
    </IconButton>
  );
  // A tap on the row opens the overview of profiles, even when there is none; the button leads
  // directly to adding one.
  return (
    <SettingRow
      kind="action"
      title={name ?? pages.settings.chain.needProfile}
      buttons={[add]}
      onClick={() => sheets.showProfilesOverview()}
    />
  );
}
