import { keyframes } from "@emotion/react";
import TuneIcon from "@mui/icons-material/TuneRounded";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import Card from "@mui/material/Card";
import Typography from "@mui/material/Typography";
import { useState } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { useContainer, useWatch } from "../../../core/state/react.tsx";
import { color, tint } from "../../../core/theme/css_colors.ts";
import type { OutboundGroup } from "../../../korvanecore/generated/kcore/outbounds_pb.ts";
import { activeProfileProvider } from "../../profile/data/active_profile.ts";
import type { ProfileEntity } from "../../profile/model/profile_entity.ts";
import { profileProxyListProvider } from "../data/profile_proxy_list.ts";
import { isPinged, tagTestsNotifierProvider } from "../hand_pick/tag_tests_notifier.ts";
import type { ProfileProxy } from "../model/profile_proxy.ts";
import { countryTally } from "./countries.ts";
import { KeepTopChoices } from "./keep_top_choices.tsx";
import { FasterElsewhere, RestingNote } from "./keep_top_notes.tsx";
import { type KeepTopNotifier, keepTopNotifierProvider } from "./keep_top_notifier.ts";
import { KeepTopProfile } from "./keep_top_profile.ts";
import { type KeepTopState, keepTopState } from "./keep_top_state.ts";
import { RunBar } from "./run_bar.tsx";
import { TestTally } from "./test_tally.tsx";

const noProxies: readonly ProfileProxy[] = [];
/** Thousands of proxies take a while. */
const testPatience = 120_000;

/** Tells which proxies of the running profile are awake, and lets the user change that. */
export function KeepTopFooter({ group }: { group: OutboundGroup }) {
  const profile = useWatch(activeProfileProvider, ({ value }) => value);
  return profile && <Footer key={profile.id} profile={profile} group={group} />;
}

function Footer({ profile, group }: { profile: ProfileEntity; group: OutboundGroup }) {
  const proxies = useWatch(profileProxyListProvider(profile.id), ({ value }) => value ?? noProxies);
  const state = keepTopState(profile, proxies, group);
  return state && <KeepTopCard profile={profile} proxies={proxies} group={group} state={state} />;
}

interface Props {
  profile: ProfileEntity;
  proxies: readonly ProfileProxy[];
  group: OutboundGroup;
  state: KeepTopState;
}

function KeepTopCard({ profile, proxies, group, state }: Props) {
  const { pages, dialogs } = useTranslations();
  const texts = pages.proxies.keepTop;
  const app = useContainer();
  const tests = useWatch(tagTestsNotifierProvider.notifier);
  const marks = useWatch(tagTestsNotifierProvider);
  const [isBusy, setBusy] = useState(false);
  const { isActive, isPicking, eligible, running, answering, failed, fasterElsewhere } = state;
  const resting = isPicking ? 0 : Math.max(0, eligible - running);

  const apply = async (change: (keepTop: KeepTopNotifier) => Promise<unknown>) => {
    setBusy(true);
    try {
      await change(app.read(keepTopNotifierProvider));
    } finally {
      setBusy(false);
    }
  };
  const showAllRegions = () =>
    apply((keepTop) => keepTop.set(profile, KeepTopProfile.keepTop(profile), { keepTopCountries: [] }));
  const testAgain = () =>
    tests.pingTags(
      group.items.flatMap(({ isGroup, tag }) => (isGroup ? [] : tag)),
      testPatience,
    );
  return (
    <Card sx={card}>
      <Box sx={{ display: "flex", flexWrap: "wrap", alignItems: "center", gap: 1.5 }}>
        <Box sx={{ flexGrow: 1 }}>
          <Headline state={state} />
          {(isPicking || answering + failed > 0) && <TestTally answering={answering} failed={failed} />}
        </Box>
        <Button
          variant="tonal"
          startIcon={<TuneIcon />}
          disabled={isBusy}
          onClick={() => apply((keepTop) => keepTop.choose(profile, eligible))}
        >
          {isActive ? texts.change : dialogs.keepTop.howMany}
        </Button>
      </Box>
      <RunBar total={eligible} layers={layersOf(state)} isBusy={isBusy} />
      <KeepTopChoices
        profile={profile}
        proxies={proxies}
        countries={() => countryTally(proxies, group.items)}
        state={state}
        isBusy={isBusy}
        apply={apply}
      />
      {fasterElsewhere > 0 && <FasterElsewhere count={fasterElsewhere} onTap={isBusy ? undefined : showAllRegions} />}
      {resting > 0 && (
        <RestingNote
          count={resting}
          testing={group.items.filter((info) => isPinged(marks, info)).length}
          onTest={isBusy ? undefined : testAgain}
        />
      )}
      {!isActive && (
        <Typography variant="bodyMedium" color="textSecondary">
          {texts.bigBody({ keep: 5 })}
        </Typography>
      )}
    </Card>
  );
}

const card = {
  display: "grid",
  gap: 2,
  width: "100%",
  maxWidth: 640,
  mx: "auto",
  my: 2,
  p: 2,
  animation: `${keyframes({ from: { opacity: 0, transform: "translateY(6%)" } })} 350ms`,
};

/** How many run, or how many are still to be tested. */
function Headline({ state: { isPicking, eligible, running, answering, failed } }: { state: KeepTopState }) {
  const texts = useTranslations().pages.proxies.keepTop;
  const count = isPicking ? Math.max(0, eligible - answering - failed) : running;
  return (
    <Box sx={{ display: "flex", flexWrap: "wrap", alignItems: "baseline", columnGap: 1 }}>
      <Typography component="bdi" variant="headlineLarge" color="primary" sx={{ fontVariantNumeric: "tabular-nums" }}>
        {count}
      </Typography>
      <Typography component="bdi" variant="bodyLarge" color="textSecondary">
        {count < eligible && `/ ${eligible} `}
      </Typography>
      <Typography variant="bodyLarge">{isPicking ? texts.untested : texts.running}</Typography>
    </Box>
  );
}

const layersOf = ({ isPicking, running, kept, answering, failed }: KeepTopState) =>
  isPicking
    ? [
        { count: answering + failed, color: tint(color.error, 55) },
        { count: answering, color: color.success },
      ]
    : [
        { count: kept, color: tint(color.primary, 28) },
        { count: running, color: color.primary },
      ];
