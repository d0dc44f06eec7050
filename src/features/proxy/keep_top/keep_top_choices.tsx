/*
 * Shows what the running proxies were chosen by, as a row of pills for count, countries and kinds,
 * each with its own menu. A hand-picked selection has a single pill instead, which leads back to
 * picking. A count is saved as soon as it is chosen, whereas ticks in the other two menus are
 * collected in a draft by `useDraft` and saved on closing. The saving itself goes through the
 * notifier in each case.
 */
import AllIcon from "@mui/icons-material/AllInclusiveRounded";
import BoltIcon from "@mui/icons-material/BoltRounded";
import ChecklistIcon from "@mui/icons-material/ChecklistRounded";
import CheckIcon from "@mui/icons-material/CheckRounded";
import ErrorIcon from "@mui/icons-material/ErrorOutlineRounded";
import { useMemo, useState } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { sameValue } from "../../../core/utils/same_value.ts";
import { DropDown } from "../../../core/widget/sheets/drop_down.tsx";
import type { ProfileEntity } from "../../profile/model/profile_entity.ts";
import type { ProfileProxy } from "../../profile/model/profile_proxy.ts";
import { kindsOf, type Tally } from "../model/proxy_kinds.ts";
import { Fact, type FactProps } from "../widget/info/fact.tsx";
import { CountPicker, offeredCounts } from "./count_picker.tsx";
import { CountryPill } from "./country_pill.tsx";
import { keepTopNotifierProvider } from "./keep_top_notifier.ts";
import { KeepTopProfile } from "./keep_top_profile.ts";
import type { KeepTopState } from "./keep_top_state.ts";
import { KindPill, type Kinds } from "./kind_pill.tsx";

interface Props {
  profile: ProfileEntity;
  proxies: readonly ProfileProxy[];
  countries: () => Tally;
  state: KeepTopState;
}

/** By what the running proxies were chosen; each leads to the other choices. */
export function KeepTopChoices(props: Props) {
  const { profile, state } = props;
  const keepTop = useWatch(keepTopNotifierProvider.notifier);
  const { modeChosen } = useTranslations().pages.proxies.keepTop;
  if (state.mode === "chosen") {
    return (
      <Fact icon={<ChecklistIcon />} onTap={() => keepTop.pick(profile)}>
        {modeChosen}
      </Fact>
    );
  }
  // The menus start from the profile without its hand-picked tags and save on top of that. A
  // change made here thus replaces such a list instead of being combined with it.
  const inForce = KeepTopProfile.withoutTags(profile);
  return (
    <>
      <Count {...props} profile={inForce} />
      <Countries {...props} profile={inForce} />
      <KindsOfProxies {...props} profile={inForce} />
    </>
  );
}

/**
 * Offers the usual counts below the number of eligible proxies, plus the current one if it is
 * below that too.
 */
function Count({ profile, state }: Props) {
  const notifier = useWatch(keepTopNotifierProvider.notifier);
  const keepTop = KeepTopProfile.keepTop(profile);
  return (
    <DropDown builder={(toggle, isOpen) => <Mode state={state} isOpen={isOpen} onTap={toggle} />}>
      {(close) => (
        <CountPicker
          counts={offeredCounts(state.eligible, keepTop)}
          value={keepTop}
          onSelected={(count) => {
            close();
            // Choosing the count that is already in force only closes the menu, which spares a
            // reload.
            if (count !== keepTop) void notifier.setCount(profile, count);
          }}
        />
      )}
    </DropDown>
  );
}

/**
 * `fact` carries `isOpen` and `onTap` from the drop-down, so every branch has to spread it, or the
 * pill of that mode wouldn't open the menu.
 */
function Mode({ state: { mode, kept, running }, ...fact }: Pick<Props, "state"> & Omit<FactProps, "children">) {
  const { pages, dialogs } = useTranslations();
  const { modeTop, modeWorking, onlyAnswer } = pages.proxies.keepTop;
  switch (mode) {
    // Fewer proxies answer than were asked for, so both numbers are shown as a warning.
    case "short":
      return (
        <Fact icon={<ErrorIcon />} isWarning {...fact}>
          {onlyAnswer({ keep: kept, n: running })}
        </Fact>
      );
    case "top":
      return (
        <Fact icon={<BoltIcon />} {...fact}>
          {modeTop({ keep: kept })}
        </Fact>
      );
    case "working":
      return (
        <Fact icon={<CheckIcon />} {...fact}>
          {modeWorking}
        </Fact>
      );
    // "chosen" doesn't get here, since `KeepTopChoices` returns before it renders the count.
    default:
      return (
        <Fact icon={<AllIcon />} {...fact}>
          {dialogs.keepTop.everyOne}
        </Fact>
      );
  }
}

function Countries({ profile, countries }: Props) {
  const keepTop = useWatch(keepTopNotifierProvider.notifier);
  // The set keeps the order of ticking, and the list is saved in that order: Sweden, then Germany
  // gives SE, DE.
  const regions = useDraft<ReadonlySet<string>>(new Set(KeepTopProfile.keepTopCountries(profile)), (chosen) =>
    keepTop.setCountries(profile, [...chosen]),
  );
  return (
    <CountryPill countries={countries} chosen={regions.shown} onChanged={regions.change} onClosed={regions.store} />
  );
}

/** Only where there is something to choose among, or a choice to undo. */
function KindsOfProxies({ profile, proxies }: Props) {
  const keepTop = useWatch(keepTopNotifierProvider.notifier);
  // Counted again only when another `proxies` array comes in, not on each tick in the menu.
  const tallies = useMemo(() => kindsOf(proxies), [proxies]);
  const stored: Kinds = {
    protocols: new Set(KeepTopProfile.keepTopProtocols(profile)),
    transports: new Set(KeepTopProfile.keepTopTransports(profile)),
  };
  const kinds = useDraft(stored, ({ protocols, transports }) =>
    keepTop.setKinds(profile, [...protocols], [...transports]),
  );
  // Two protocols over one transport are enough to show the pill. The early return has to stay
  // below the hooks, which React needs in the same order on every render.
  const isMixed = tallies.protocols.length > 1 || tallies.transports.length > 1;
  if (!isMixed && !KeepTopProfile.keepsKinds(profile)) return null;
  return <KindPill tallies={tallies} chosen={kinds.shown} onChanged={kinds.change} onClosed={kinds.store} />;
}

/** What the user ticks in a menu is stored when it has closed: each change makes the tunnel reload. */
function useDraft<T>(stored: T, save: (draft: T) => Promise<void>) {
  // Undefined means that nothing was ticked since the last save. The stored value shows through
  // then, including changes that come from elsewhere.
  const [draft, change] = useState<T>();
  const store = async () => {
    // `stored` is built anew on each render, so it has to be compared by content. Ticking an entry
    // and unticking it again saves nothing.
    if (draft !== undefined && !sameValue(draft, stored)) await save(draft);
    // Cleared only after the save, so that the pill doesn't fall back to the old choice in the
    // meantime. If the save rejects, the draft stays.
    change(undefined);
  };
  return { shown: draft ?? stored, change, store };
}
