import Box from "@mui/material/Box";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { PageScaffold } from "../../../core/widget/page_scaffold.tsx";
import { ConnectionButton } from "../../connection/widget/connection_button.tsx";
import { activeProfileProvider, hasAnyProfileProvider } from "../../profile/data/active_profile.ts";
import { ProfileTile } from "../../profile/widget/profile_tile.tsx";
import { ActiveProxyDelayIndicator } from "../../proxy/widget/card/active_proxy_delay_indicator.tsx";
import { ActiveProxyFooter } from "../../proxy/widget/card/active_proxy_footer.tsx";
import { HomeActions } from "../widget/home_actions.tsx";
import { HomeTitle } from "../widget/home_title.tsx";
import { LocalProxyHint } from "../widget/local_proxy_hint.tsx";
import { QuickSettingsTab } from "../widget/quick_settings_tab.tsx";
import { WorldMap } from "../widget/world_map.tsx";

export default function HomePage() {
  const { pages } = useTranslations();
  const profile = useWatch(activeProfileProvider, ({ value }) => value);
  const hasProfiles = useWatch(hasAnyProfileProvider, ({ value }) => value);
  return (
    <PageScaffold
      title={pages.home.title}
      brand={<HomeTitle />}
      actions={<HomeActions />}
      footer={
        hasProfiles && (
          <Box sx={{ display: "flex", alignItems: "end", gap: 0.75, width: "fit-content", mx: "auto", px: 2 }}>
            <LocalProxyHint />
            <QuickSettingsTab />
          </Box>
        )
      }
    >
      <WorldMap />
      <Box sx={content}>
        <Box sx={share}>{profile && <ProfileTile profile={profile} isMain />}</Box>
        <ConnectionButton>
          <ActiveProxyDelayIndicator />
        </ConnectionButton>
        <Box sx={{ ...share, justifyContent: "end" }}>
          <ActiveProxyFooter />
        </Box>
      </Box>
    </PageScaffold>
  );
}

const content = {
  position: "relative",
  flexGrow: 1,
  display: "flex",
  flexDirection: "column",
  gap: 1,
  width: 1,
  maxWidth: 568,
  mx: "auto",
  // A phone on its side has room beside the button, not above it.
  "@media (min-width: 600px) and (max-height: 480px)": {
    display: "grid",
    gridTemplateColumns: "1fr auto",
    columnGap: 3,
    maxWidth: 840,
    "& > :nth-of-type(2)": { gridArea: "1 / 2 / 3" },
  },
};

/** As much room above the button as below, so that it stays where it is when cards come and go. */
const share = { flex: "1 0 0", display: "flex", flexDirection: "column", position: "relative", zIndex: 1 };
