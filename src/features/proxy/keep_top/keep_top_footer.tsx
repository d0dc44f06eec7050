/*
 * Shows how many proxies of the active profile run and offers the ways to change that. The
 * profile, its proxy list and the core's group are combined into one state, from which the
 * headline, the bar, the choices and the notes are drawn; without a profile or a state nothing
 * appears. Taps go to the keep-top notifier, which stores the choice and has the tunnel reconnect,
 * or to the tag tests, which ping again. Their progress comes back through the watched providers.
 */
import { keyframes } from "@emotion/react";
import TuneIcon from "@mui/icons-material/TuneRounded";
import Box from "@mui/material/Box";
import Card from "@mui/material/Card";
import Typography from "@mui/material/Typography";
import { useLayoutEffect, useRef } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { useContainer, useWatch } from "../../../core/state/react.tsx";
import { chosen, color, tint } from "../../../core/theme/css_colors.ts";
import { clearOfFloatingButton } from "../../../core/widget/inputs/floating_button.tsx";
import { TapRow } from "../../../core/widget/lists/tap_row.tsx";
import type { OutboundGroup } from "../../../korvanecore/generated/kcore/outbounds_pb.ts";
import { activeProfileProvider } from "../../profile/data/active_profile.ts";
import { profileProxyListProvider } from "../../profile/data/profile_proxy_list.ts";
import type { ProfileEntity } from "../../profile/model/profile_entity.ts";
import type { ProfileProxy } from "../../profile/model/profile_proxy.ts";
import { isPinged, tagTestsNotifierProvider } from "../hand_pick/tag_tests_notifier.ts";
import { runningProxiesProvider } from "../notifier/running_proxies.ts";
import { countryTally } from "./countries.ts";
import { KeepTopChoices } from "./keep_top_choices.tsx";
import { FasterElsewhere, RestingNote } from "./keep_top_notes.tsx";
import { keepTopNotifierProvider } from "./keep_top_notifier.ts";
import { type KeepTopState, keepTopState } from "./keep_top_state.ts";
import { RunBar } from "./run_bar.tsx";
import { TestTally } from "./test_tally.tsx";

/**
 * One shared array stands in for a list that has no value yet, so its identity stays the same from
 * one render to the next.
 */
const noProxies: readonly ProfileProxy[] = [];
/** Thousands of proxies take a while. */
const testPatience = 120_000;

/** Tells which proxies of the running profile are awake, and lets the user change that. */
export function KeepTopFooter({ group }: { group: OutboundGroup }) {
  const profile = useWatch(activeProfileProvider, ({ value }) => value);
  // The key remounts the footer when another profile becomes active, so refs and the entry
  // animation start afresh instead of carrying over.
  return profile && <Footer key={profile.id} profile={profile} group={group} />;
}

function Footer({ profile, group }: { profile: ProfileEntity; group: OutboundGroup }) {
  const proxies = useWatch(profileProxyListProvider(profile.id), ({ value }) => value ?? noProxies);
  const state = keepTopState(profile, proxies, group);
  return state && <KeepTopCard profile={profile} proxies={proxies} group={group} state={state} />;
}

/**
 * `state` is derived from the other three in the same render. Pass them on together, or the
 * numbers and the actions would speak of different profiles.
 */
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
  const keepTop = useWatch(keepTopNotifierProvider.notifier);
  // True until the last of several overlapping changes has ended, their reconnects included.
  const isBusy = useWatch(keepTopNotifierProvider);
  const { mode, isActive, isPicking, eligible, running, answering, failed, fasterElsewhere } = state;
  // With 100 eligible and 5 running, 95 rest. The difference is held at 0 in case more run than
  // are eligible, and 0 also hides the note while picking or when the user chose by hand.
  const resting = isPicking || mode === "chosen" ? 0 : Math.max(0, eligible - running);

  const place = useRef<HTMLDivElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: with the picking it changes its place on the page
  useLayoutEffect(() => {
    const { current } = place;
    // Scrolls only if the focus is inside the card, so a user who is elsewhere on the page is not
    // pulled here. "nearest" moves the page no further than needed, and `scrollMarginBlock` on the
    // card leaves some room around it.
    if (current?.contains(document.activeElement)) current.scrollIntoView({ block: "nearest" });
  }, [isPicking]);

  const showAllRegions = () => {
    // This has to come before the change, while the tapped button still holds the focus. The
    // target is the first button of the card in document order.
    place.current?.querySelector("button")?.focus(); // the button that was tapped goes
    // An empty list lifts the limit to countries but keeps the count in force. The promise can be
    // dropped because the notifier logs a failed save and does not reject.
    void keepTop.setCountries(profile, []);
  };
  const change = isActive ? texts.change : dialogs.keepTop.howMany;
  // Tests the whole group again, not only the resting proxies. An entry that is itself a group
  // yields an empty array, which `flatMap` drops.
  const testAgain = () =>
    tests.pingTags(
      group.items.flatMap(({ isGroup, tag }) => (isGroup ? [] : tag)),
      testPatience,
    );
  // The capture handler stops a click before it reaches a control inside, so one place blocks them
  // all while a change is under way. `countries` is a function, so the tally is made from the
  // running proxies at the time of the call. The group is searched for pending tests only if there
  // are marks.
  return (
    <Card
      ref={place}
      aria-busy={isBusy}
      // Nothing is disabled meanwhile, or a remote control would lose its place.
      onClickCapture={(event) => isBusy && event.stopPropagation()}
      sx={card}
    >
      <TapRow label={change} onTap={() => keepTop.choose(profile, eligible)} sx={head}>
        <Box sx={{ flex: "1 1 0", minWidth: "min(9rem, 100%)" }}>
          <Headline state={state} />
          {(isPicking || answering + failed > 0) && <TestTally answering={answering} failed={failed} />}
        </Box>
        <Box sx={{ ...pill, ...clearOfFloatingButton }}>
          <TuneIcon fontSize="small" />
          {change}
        </Box>
      </TapRow>
      <RunBar total={eligible} layers={layersOf(state)} isBusy={isBusy} />
      <Box sx={{ display: "flex", flexWrap: "wrap", gap: 1 }}>
        <KeepTopChoices
          profile={profile}
          proxies={proxies}
          countries={() => countryTally(proxies, app.read(runningProxiesProvider))}
          state={state}
        />
      </Box>
      {fasterElsewhere > 0 && <FasterElsewhere count={fasterElsewhere} onTap={showAllRegions} />}
      {resting > 0 && (
        <RestingNote
          count={resting}
          testing={marks.size > 0 ? group.items.filter((info) => isPinged(marks, info)).length : 0}
          onTest={testAgain}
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

/**
 * The zero minimum lets the column become narrower than its content; otherwise a long text could
 * push the card beyond the page. The `aria-busy` selector dims the buttons without disabling them.
 */
const card = {
  display: "grid",
  gridTemplateColumns: "minmax(0, 1fr)",
  gap: 2,
  my: 2,
  p: 2,
  scrollMarginBlock: "32px",
  "&[aria-busy=true] .MuiButtonBase-root": { opacity: 0.5 },
  animation: `${keyframes({ from: { opacity: 0, transform: "translateY(6%)" } })} 350ms`,
};

/** As a whole it is one button: a narrow one at its end would be hard to find by remote control. */
const head = { flexWrap: "wrap", gap: 1.5, m: -1, p: 1, borderRadius: 3 };
const pill = { ...chosen, display: "flex", gap: 1, px: 2, py: 1.25, borderRadius: 5, typography: "labelLarge" };

/** How many run, or how many are still to be tested. */
function Headline({ state: { isPicking, eligible, running, answering, failed } }: { state: KeepTopState }) {
  const texts = useTranslations().pages.proxies.keepTop;
  // While picking, 100 eligible with 30 answers and 10 failures leave 60 to test. The floor of 0
  // covers results that outnumber the eligible proxies.
  const count = isPicking ? Math.max(0, eligible - answering - failed) : running;
  // The fixed direction keeps "5 / 100" in this order in right-to-left languages, and `bdi`
  // isolates the translated word from it. The total is left out once the count reaches it.
  return (
    <Box
      dir="ltr"
      sx={{ display: "flex", flexWrap: "wrap", alignItems: "baseline", columnGap: 1, width: "fit-content" }}
    >
      <Typography component="span" variant="headlineLarge" color="primary" sx={{ fontVariantNumeric: "tabular-nums" }}>
        {count}
      </Typography>
      <Typography component="span" variant="bodyLarge" color="textSecondary">
        {count < eligible && `/ ${eligible} `}
      </Typography>
      <Typography component="bdi" variant="bodyLarge">
        {isPicking ? texts.untested : texts.running}
      </Typography>
    </Box>
  );
}

/**
 * The layers overlap, so their counts must not be added up. While picking, 30 answers and 10
 * failures give 40 and 30: the failures are what the first layer has beyond the second.
 */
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
