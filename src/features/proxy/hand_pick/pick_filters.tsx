/*
 * Draws the row of filters above the list: chips that switch on and off, and buttons that open a
 * menu of values with their counts. The choices live in the notifier, and a tap hands it a flip or
 * a whole new set of values, after which new state and tallies come back. Only the text typed into
 * a menu's search is kept here. Regions take extra work, since one entry may stand for several
 * countries.
 */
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
import { type ReactElement, type ReactNode, useState } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { CountryFlag } from "../../../core/widget/country_flag.tsx";
import { SearchField } from "../../../core/widget/inputs/search_field.tsx";
import { DropDown } from "../../../core/widget/sheets/drop_down.tsx";
import { countryName } from "../keep_top/country_names.ts";
import type { Tally } from "../model/proxy_kinds.ts";
import { FilterMenu } from "../widget/filter_menu.tsx";
import { Fact } from "../widget/info/fact.tsx";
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
  // A status that no proxy has may be missing from the tally, so the chips fall back to 0.
  const count = new Map(tallies.status);
  // A region is either a group with several country codes or itself the one code: DE, when no
  // group has that name, gives a list with just DE.
  const codesOf = (region: string) => regionGroups.get(region) ?? [region];
  // Single countries come first (0), groups next (1) and the rest last (2). The sort below is
  // stable, so within a place the tally's order holds: rest, DE, group, FR becomes DE, FR, group,
  // rest.
  const placeOf = (region: string) => (region === otherRegions ? 2 : Number(regionGroups.has(region)));
  // The status chips call flipStatus instead of setFilter, because switching on the answering ones
  // also pings those not yet measured. Their chip needs a live core, and the one for sleeping
  // proxies needs at least one asleep.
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
        tally={tallies.protocol}
        chosen={filter.protocol}
        onChange={(values) => picker.setFilter("protocol", values)}
      />
      <FacetButton
        icon={<TransportIcon />}
        label={texts.transport}
        anyLabel={texts.anyTransport}
        tally={tallies.transport}
        chosen={filter.transport}
        onChange={(values) => picker.setFilter("transport", values)}
      />
      <FacetButton
        icon={<RegionIcon />}
        label={texts.country}
        anyLabel={texts.anyCountry}
        tally={tallies.region.toSorted(([a], [b]) => placeOf(a) - placeOf(b))}
        nameOf={(region) =>
          region === otherRegions ? texts.otherCountries : codesOf(region).map(countryName).join(", ")
        }
        pictureOf={(region, size) => region !== otherRegions && <Flags codes={codesOf(region)} size={size} />}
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

interface ToggleChipProps {
  icon: ReactElement;
  label: string;
  isOn: boolean;
  onTap: () => void;
}

/**
 * The state is told in three ways: the fill, the check in place of the icon, and aria-pressed for
 * screen readers.
 */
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
  /**
   * Pairs of a value and its count, in the order in which the menu lists them.
   */
  tally: Tally;
  nameOf?: (value: string) => string;
  pictureOf?: (value: string, size: number) => ReactNode;
  /** For a list that is long enough to be searched. */
  searchTextOf?: (value: string) => string;
  /**
   * An empty set means no restriction, which is what the menu's first entry sets.
   */
  chosen: ReadonlySet<string>;
  /**
   * Gets the complete new set, not the difference, since the notifier replaces the facet's values
   * with it.
   */
  onChange: (chosen: ReadonlySet<string>) => void;
}

/** Nothing where there is no choice to make. */
function FacetButton(props: FacetButtonProps) {
  // Without functions of its own a facet is named and matched by the plain value. Whether the menu
  // has a search field is asked of the props instead, as the default here would make it appear
  // everywhere.
  const { icon, label, anyLabel, tally, nameOf = String, pictureOf, searchTextOf = String, chosen, onChange } = props;
  const [search, setSearch] = useState("");
  // Blanks around the text and its case don't matter: " Ger " looks for "ger", which finds a
  // country named Germany. Text of blanks alone hides nothing.
  const query = search.trim().toLowerCase();
  const entries = tally
    .filter(([value]) => searchTextOf(value).toLowerCase().includes(query))
    .map(([value, count]) => ({ value, count, label: nameOf(value), picture: pictureOf?.(value, 28) }));
  // A set gives its values in the order they were added, so the button names the earliest pick and
  // counts the others: with vless, trojan and vmess it reads vless +2. Nothing chosen leaves this
  // undefined, and the button shows its label and icon.
  const [first] = chosen;
  // Stands below the hook, which has to run on every render. It asks the whole tally and not the
  // entries found, or a search without a match would take away the button and its open menu.
  if (tally.length === 0) return null;
  return (
    <DropDown
      builder={(toggle, isOpen) => (
        <Fact icon={first === undefined ? icon : undefined} isOn={first !== undefined} isOpen={isOpen} onTap={toggle}>
          {first === undefined ? (
            label
          ) : (
            <>
              {pictureOf?.(first, 20)}
              {nameOf(first)}
              {chosen.size > 1 && ` +${chosen.size - 1}`}
            </>
          )}
        </Fact>
      )}
    >
      {(close) => (
        <FilterMenu
          search={
            props.searchTextOf && <SearchField icon={<SearchIcon />} hint={label} value={search} onChange={setSearch} />
          }
          any={{ icon, label: anyLabel, onChoose: () => onChange(new Set()) }}
          groups={[{ entries, chosen, onChange }]}
          close={close}
        />
      )}
    </DropDown>
  );
}

/** Four countries that share an entry share the place of a flag. */
function Flags({ codes, size }: { codes: readonly string[]; size: number }) {
  // Leaves room for two flags and the 2px gap in a row: at size 28 each is 13 wide, and 13 + 2 +
  // 13 = 28; at size 20 it is 9 + 2 + 9. Four codes thus fill a square, and a single one takes the
  // full size.
  const each = codes.length > 1 ? size / 2 - 1 : size;
  return (
    <Box sx={{ flex: "none", display: "flex", flexWrap: "wrap", gap: "2px", width: size }}>
      {codes.map((code) => (
        <CountryFlag key={code} country={code} size={each} radius={each / 4} />
      ))}
    </Box>
  );
}
