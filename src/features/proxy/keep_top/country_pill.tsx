/*
 * Shows a pill with the flags of the chosen countries, or a globe if there are none, and opens a
 * searchable menu from it. The pill keeps no choice of its own: the menu reports each new set
 * through `onChanged`, and the caller hands it back as `chosen`. Closing is reported separately,
 * so a caller can wait with storing until then.
 */
import GlobeIcon from "@mui/icons-material/LanguageRounded";
import SearchIcon from "@mui/icons-material/SearchRounded";
import { useState } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { CountryFlag } from "../../../core/widget/country_flag.tsx";
import { SearchField } from "../../../core/widget/inputs/search_field.tsx";
import { DropDown } from "../../../core/widget/sheets/drop_down.tsx";
import type { Tally } from "../model/proxy_kinds.ts";
import { FilterMenu } from "../widget/filter_menu.tsx";
import { Fact } from "../widget/info/fact.tsx";
import { listedCountries } from "./countries.ts";
import { CountryFlags } from "./country_flags.tsx";
import { countryName } from "./country_names.ts";

interface Props {
  /** Counts the profile's proxies when the menu opens. */
  countries: () => Tally;
  chosen: ReadonlySet<string>;
  onChanged: (chosen: ReadonlySet<string>) => void;
  /**
   * Goes to the drop-down and not to the menu. Without it, as in the dialog, the caller relies on
   * `onChanged` alone.
   */
  onClosed?: () => void;
}

/** Shows the chosen countries, and lets the user choose among all that there are. */
export function CountryPill({ onClosed, ...menu }: Props) {
  const { region } = useTranslations().dialogs.keepTop;
  const codes = [...menu.chosen];
  const isOn = codes.length > 0;
  return (
    <DropDown
      builder={(toggle, isOpen) => (
        <Fact
          icon={isOn ? undefined : <GlobeIcon />}
          label={[region, ...codes.map(countryName)].join(" ")}
          isOn={isOn}
          isOpen={isOpen}
          onTap={toggle}
        >
          {isOn ? <CountryFlags countries={codes} /> : region}
        </Fact>
      )}
      onClosed={onClosed}
    >
      {(close) => <CountryMenu {...menu} close={close} />}
    </DropDown>
  );
}

function CountryMenu({ countries, chosen, onChanged, close }: Props & { close: () => void }) {
  const { region, anyRegion } = useTranslations().dialogs.keepTop;
  // `countries` itself is the initializer, so React calls it when the menu mounts and not on later
  // renders.
  const [tally] = useState(countries); // rows that move can't be tapped
  const [search, setSearch] = useState("");
  // Countries without proxies in the profile have no entry here, so their rows get an undefined
  // count.
  const counts = new Map(tally);
  // Passing `chosen` keeps a country on the list that is neither in the profile nor preferred, so
  // that it can be unticked. This holds for an empty search; otherwise a chosen country has to
  // match like the others.
  const entries = listedCountries(tally, chosen, search).map((code) => ({
    value: code,
    label: countryName(code),
    picture: <CountryFlag country={code} size={24} radius={6} />,
    count: counts.get(code),
  }));
  return (
    <FilterMenu
      search={<SearchField icon={<SearchIcon />} hint={region} value={search} onChange={setSearch} />}
      any={{ icon: <GlobeIcon />, label: anyRegion, onChoose: () => onChanged(new Set()) }}
      groups={[{ entries, chosen, onChange: onChanged }]}
      close={close}
    />
  );
}
