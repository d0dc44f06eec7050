import AsleepIcon from "@mui/icons-material/BedtimeRounded";
import ChosenIcon from "@mui/icons-material/ChecklistRounded";
import CheckIcon from "@mui/icons-material/CheckRounded";
import RegionIcon from "@mui/icons-material/LanguageRounded";
import ProtocolIcon from "@mui/icons-material/LanRounded";
import SearchIcon from "@mui/icons-material/SearchRounded";
import AnsweringIcon from "@mui/icons-material/SignalCellularAltRounded";
import TransportIcon from "@mui/icons-material/SwapHorizRounded";
import Box from "@mui/material/Box";
import Chip from "@mui/material/Chip";
import { type ReactElement, useState } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { CountryFlag } from "../../../core/widget/country_flag.tsx";
import { DropDown } from "../../../core/widget/drop_down.tsx";
import { SearchField } from "../../connections/widget/search_field.tsx";
import { countryName } from "../keep_top/country_names.ts";
import { Fact } from "../widget/fact.tsx";
import { type FilterEntry, FilterMenu } from "../widget/filter_menu.tsx";
import { otherRegions } from "./candidate.ts";
import type { KeepTagsNotifier, KeepTagsState } from "./keep_tags_notifier.ts";

interface Props {
  state: KeepTagsState;
  picker: KeepTagsNotifier;
}

/** Which proxies are shown. */
export function PickFilters({ state, picker }: Props) {
  const texts = useTranslations().dialogs.keepTags;
  const { asleep, chosen, filter, isChosenShown, isLive, regionGroups, tallies } = state;
  const count = new Map(tallies.status);
  const codesOf = (region: string) => regionGroups.get(region) ?? [region];
  const placeOf = (region: string) => (region === otherRegions ? 2 : Number(regionGroups.has(region)));
  const regions = tallies.region
    .toSorted(([a], [b]) => placeOf(a) - placeOf(b))
    .map(([value, count]) => ({
      value,
      count,
      label: value === otherRegions ? texts.otherCountries : codesOf(value).map(countryName).join(", "),
      picture: value !== otherRegions && <Flags codes={codesOf(value)} />,
    }));
  return (
    <Box sx={{ display: "flex", flexWrap: "wrap", columnGap: 1, rowGap: 1.5 }}>
      <ToggleChip
        icon={<ChosenIcon />}
        label={`${texts.statusChosen} · ${chosen.size}`}
        isOn={isChosenShown}
        onTap={() => picker.flipChosen()}
      />
      {isLive && (
        <ToggleChip
          icon={<AnsweringIcon />}
          label={`${texts.statusAnswering} · ${count.get("answering") ?? 0}`}
          isOn={filter.status.has("answering")}
          onTap={() => picker.flipStatus("answering")}
        />
      )}
      {asleep > 0 && (
        <ToggleChip
          icon={<AsleepIcon />}
          label={`${texts.statusPaused} · ${count.get("paused") ?? 0}`}
          isOn={filter.status.has("paused")}
          onTap={() => picker.flipStatus("paused")}
        />
      )}
      <FacetButton
        icon={<ProtocolIcon />}
        label={texts.protocol}
        anyLabel={texts.anyProtocol}
        entries={tallies.protocol.map(asEntry)}
        chosen={filter.protocol}
        onChange={(values) => picker.setFilter("protocol", values)}
      />
      <FacetButton
        icon={<TransportIcon />}
        label={texts.transport}
        anyLabel={texts.anyTransport}
        entries={tallies.transport.map(asEntry)}
        chosen={filter.transport}
        onChange={(values) => picker.setFilter("transport", values)}
      />
      <FacetButton
        icon={<RegionIcon />}
        label={texts.country}
        anyLabel={texts.anyCountry}
        entries={regions}
        searchTextOf={(region) =>
          codesOf(region)
            .map((code) => `${code} ${countryName(code)}`)
            .join(" ")
        }
        chosen={filter.region}
        onChange={(values) => picker.setFilter("region", values)}
      />
    </Box>
  );
}

const asEntry = ([value, count]: readonly [string, number]): FilterEntry => ({ value, label: value, count });

interface ToggleChipProps {
  icon: ReactElement;
  label: string;
  isOn: boolean;
  onTap: () => void;
}

function ToggleChip({ icon, label, isOn, onTap }: ToggleChipProps) {
  return (
    <Chip
      aria-pressed={isOn}
      variant={isOn ? "filled" : "outlined"}
      icon={isOn ? <CheckIcon /> : icon}
      label={label}
      onClick={onTap}
    />
  );
}

interface FacetButtonProps {
  icon: ReactElement;
  label: string;
  anyLabel: string;
  entries: readonly FilterEntry[];
  /** For a list that is long enough to be searched. */
  searchTextOf?: (value: string) => string;
  chosen: ReadonlySet<string>;
  onChange: (chosen: ReadonlySet<string>) => void;
}

/** Nothing where there is no choice to make. */
function FacetButton({ icon, label, anyLabel, entries, searchTextOf, chosen, onChange }: FacetButtonProps) {
  const [search, setSearch] = useState("");
  const query = search.trim().toLowerCase();
  const listed = searchTextOf
    ? entries.filter(({ value }) => searchTextOf(value).toLowerCase().includes(query))
    : entries;
  const [first = ""] = chosen;
  const named = entries.find(({ value }) => value === first);
  if (entries.length === 0) return null;
  return (
    <DropDown
      builder={(toggle, isOpen) => (
        <Fact icon={chosen.size > 0 ? undefined : icon} isOn={chosen.size > 0} isOpen={isOpen} onTap={toggle}>
          {named?.picture}
          {chosen.size > 0 ? (named?.label ?? first) : label}
          {chosen.size > 1 && ` +${chosen.size - 1}`}
        </Fact>
      )}
    >
      {(close) => (
        <FilterMenu
          search={
            searchTextOf && <SearchField icon={<SearchIcon />} hint={label} value={search} onChange={setSearch} />
          }
          any={{ icon, label: anyLabel, onChoose: () => onChange(new Set()) }}
          groups={[{ entries: listed, chosen, onChange }]}
          close={close}
        />
      )}
    </DropDown>
  );
}

/** Four countries that share an entry share the place of a flag. */
function Flags({ codes }: { codes: readonly string[] }) {
  const size = codes.length > 1 ? 13 : 28;
  return (
    <Box sx={{ flex: "none", display: "flex", flexWrap: "wrap", gap: "2px", width: 28 }}>
      {codes.map((code) => (
        <CountryFlag key={code} country={code} size={size} radius={size / 4} />
      ))}
    </Box>
  );
}
