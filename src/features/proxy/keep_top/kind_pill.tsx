/*
 * Shows the chosen protocols and transports on a pill that opens a menu with a section for each.
 * The choice is held by the caller: a tick builds a new `Kinds` and passes it to `onChanged`, and
 * the pill redraws from the `chosen` that comes back. The sections are made from the profile's
 * tallies joined with what is chosen.
 */
import NetworkIcon from "@mui/icons-material/LanRounded";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { DropDown } from "../../../core/widget/sheets/drop_down.tsx";
import { transportName } from "../../profile/model/profile_proxy.ts";
import type { Tally } from "../model/proxy_kinds.ts";
import { protocolName } from "../model/tag_labels.ts";
import { FilterMenu } from "../widget/filter_menu.tsx";
import { Fact } from "../widget/info/fact.tsx";

/**
 * Two independent choices; an empty set means that kind isn't restricted.
 */
export interface Kinds {
  readonly protocols: ReadonlySet<string>;
  readonly transports: ReadonlySet<string>;
}

interface Props {
  /** Of the profile's proxies. */
  tallies: { readonly protocols: Tally; readonly transports: Tally };
  chosen: Kinds;
  onChanged: (chosen: Kinds) => void;
  /**
   * Called when the menu closes, apart from the changes, which are reported one by one while it is
   * open.
   */
  onClosed: () => void;
}

/** Names the chosen protocols and transports, and lets the user choose others. */
export function KindPill({ tallies, chosen, onChanged, onClosed }: Props) {
  const { kind, anyKind, protocols, transports } = useTranslations().dialogs.keepTop;
  // With both sets empty this list is empty too, so the pill shows the general label and is not
  // lit.
  const names = [...[...chosen.protocols].map(protocolName), ...[...chosen.transports].map(transportName)];
  const groups = [
    {
      title: protocols,
      entries: entriesOf(tallies.protocols, chosen.protocols, protocolName),
      chosen: chosen.protocols,
      // Spreading `chosen` keeps the transports as they are; without it a tick here would drop
      // them.
      onChange: (next: ReadonlySet<string>) => onChanged({ ...chosen, protocols: next }),
    },
    {
      title: transports,
      entries: entriesOf(tallies.transports, chosen.transports, transportName),
      chosen: chosen.transports,
      onChange: (next: ReadonlySet<string>) => onChanged({ ...chosen, transports: next }),
    },
  ];
  return (
    <DropDown
      builder={(toggle, isOpen) => (
        <Fact icon={<NetworkIcon />} isOn={names.length > 0} isOpen={isOpen} onTap={toggle}>
          {names.join(" · ") || kind}
        </Fact>
      )}
      onClosed={onClosed}
    >
      {(close) => (
        <FilterMenu
          any={{
            icon: <NetworkIcon />,
            label: anyKind,
            // Both sets are emptied in one call, so the caller doesn't see a state in between.
            onChoose: () => onChanged({ protocols: new Set(), transports: new Set() }),
          }}
          groups={groups.filter(({ entries }) => entries.length > 0)}
          close={close}
        />
      )}
    </DropDown>
  );
}

/** What is chosen stays in the list when the profile has none of it any more, or nobody could untick it. */
const entriesOf = (tally: Tally, chosen: ReadonlySet<string>, nameOf: (kind: string) => string) => {
  // Later entries of a `Map` win, so the tally must come after the zeros. With vless and trojan
  // chosen and a tally of 3 vless, vless counts 3 and trojan 0.
  const counts = new Map([...[...chosen].map((kind) => [kind, 0] as const), ...tally]);
  // The tally's order comes first, and chosen kinds that it lacks follow at the end.
  const listed = new Set([...tally.map(([kind]) => kind), ...chosen]);
  return [...listed].map((value) => ({ value, label: nameOf(value), count: counts.get(value) }));
};
