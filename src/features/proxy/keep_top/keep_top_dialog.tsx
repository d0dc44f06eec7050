/*
 * Asks which proxies of a subscription to keep and closes with the answer. Count, countries and
 * the two switches are held as local state that starts from the props, and nothing leaves the
 * dialog until one of its two buttons calls `answer`. The dots, the pill, the effect line and the
 * label of the main button all follow from the current count. The menu on the main button changes
 * the count and the countries without closing the dialog.
 */
import ChecklistIcon from "@mui/icons-material/ChecklistRounded";
import CheckIcon from "@mui/icons-material/CheckRounded";
import FilterIcon from "@mui/icons-material/FilterAltRounded";
import FlagIcon from "@mui/icons-material/FlagOutlined";
import HistoryIcon from "@mui/icons-material/HistoryRounded";
import NewIcon from "@mui/icons-material/NewReleasesOutlined";
import SavingsIcon from "@mui/icons-material/SavingsOutlined";
import UpdateIcon from "@mui/icons-material/UpdateRounded";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import Collapse from "@mui/material/Collapse";
import Typography from "@mui/material/Typography";
import { useState } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import type { Close } from "../../../core/router/overlays.ts";
import { AlertDialog } from "../../../core/widget/sheets/alert_dialog.tsx";
import type { Tally } from "../model/proxy_kinds.ts";
import { CountPicker, offeredCounts } from "./count_picker.tsx";
import { CountryFlags } from "./country_flags.tsx";
import { CountryPill } from "./country_pill.tsx";
import { KeepButton } from "./keep_button.tsx";
import { KeepTopCountPill } from "./keep_top_count_pill.tsx";
import { KeepTopDots } from "./keep_top_dots.tsx";
import { PickSwitch } from "./pick_switch.tsx";

export interface KeepTopChoice {
  /** How many of the fastest; -1 for all, -2 for all that work, 0 to pick them by hand. */
  readonly keep: number;
  /** Whether the test stops as soon as the fastest are found. */
  readonly quick: boolean;
  /** Whether it stops as soon as enough of them work. */
  readonly firstFound: boolean;
  /**
   * Country codes; an empty list stands for any region.
   */
  readonly countries: readonly string[];
}

/**
 * The inherited fields are the choice that the dialog opens with.
 */
export interface KeepTopDialogProps extends KeepTopChoice {
  readonly countryCounts: Tally;
  readonly total: number;
}

/** Asks how many proxies of a big subscription stay awake. */
export default function KeepTopDialog(props: KeepTopDialogProps & { close: Close<KeepTopChoice> }) {
  const { countryCounts, total, close } = props;
  const texts = useTranslations().dialogs.keepTop;
  // The props only give the first value. The menu still builds its counts from `props.keep`, so
  // the original count stays on offer after another one was tapped.
  const [keep, setKeep] = useState(props.keep);
  const [quick, setQuick] = useState(props.quick);
  const [firstFound, setFirstFound] = useState(props.firstFound);
  const [countries, setCountries] = useState<ReadonlySet<string>>(() => new Set(props.countries));
  // Takes the count as an argument because picking by hand answers 0 whatever count is selected.
  // The switches and countries are returned with it in either case.
  const answer = (chosen: number) => close({ keep: chosen, quick, firstFound, countries: [...countries] });
  // How many working proxies the first-found test looks for: four times the count up to 20, but at
  // least twice the count, and never more than there are. With enough proxies, 3 gives 12, 5 and
  // 10 both give 20, and 50 gives 100; with a total of 60, 50 gives 60. It has no meaning for -1
  // and -2, where the switch that mentions it is collapsed.
  const found = Math.min(total, Math.max(2 * keep, Math.min(4 * keep, 20)));
  // Called conditionally below, which lint rules would object to under a name that starts with
  // "use".
  const allUsed = texts.useAll; // no hook
  // The first text goes on the main button, the second under the dots. -2 has no number to fill
  // in, as it isn't known beforehand how many will work.
  const [label, effect] =
    keep === -2
      ? [texts.keepAnswering, texts.keepingAnswering]
      : keep === -1
        ? [allUsed({ count: total }), texts.all({ count: total })]
        : [texts.keep({ keep }), texts.keeping({ keep })];
  // The switches depend on the count: with -1 both are folded away, with -2 only the first is
  // left, and a positive count shows both. Folding doesn't reset them, so their values are still
  // part of the answer. For -2 the pill shows "?" in place of a number.
  return (
    <AlertDialog icon={<FilterIcon />} title={texts.title}>
      <Box sx={{ display: "grid", gridTemplateColumns: "minmax(0, 1fr)", gap: 2, width: 400, maxWidth: "100%" }}>
        <Typography variant="bodyMedium" sx={{ textAlign: "center" }}>
          {texts.subtitle({ count: total })}
        </Typography>
        <Box sx={{ display: "flex", flexWrap: "wrap", alignItems: "center", gap: 1 }}>
          <KeepTopDots key={keep} kept={keep > 0 ? keep : total} total={total} isOpen={keep === -2} />
          <KeepTopCountPill kept={keep > 0 ? keep : keep === -2 ? "?" : total} total={total} />
          <Typography variant="bodyMedium" sx={{ flexBasis: "100%", textAlign: "center" }}>
            {effect}
          </Typography>
        </Box>
        <Collapse in={keep !== -1} sx={{ mx: -2 }}>
          <PickSwitch
            title={texts.quick}
            subtitle={texts.quickHint}
            bullets={[
              [<HistoryIcon key="" fontSize="small" />, texts.quickFirst],
              [<FlagIcon key="" fontSize="small" />, texts.quickStop],
              [<NewIcon key="" fontSize="small" />, texts.quickNew],
            ]}
            value={quick}
            onChanged={setQuick}
          />
          <Collapse in={keep > 0}>
            <PickSwitch
              title={texts.firstFound}
              subtitle={texts.firstFoundHint({ found, keep })}
              bullets={[
                [<CheckIcon key="" fontSize="small" />, texts.firstFoundStop({ found, keep })],
                [<SavingsIcon key="" fontSize="small" />, texts.firstFoundSaves],
                [<UpdateIcon key="" fontSize="small" />, texts.firstFoundLater],
              ]}
              value={firstFound}
              onChanged={setFirstFound}
            />
          </Collapse>
        </Collapse>
        <KeepButton
          tooltip={texts.howMany}
          onPressed={() => answer(keep)}
          menu={(closeMenu) => (
            <Box sx={{ display: "grid", justifyItems: "start", gap: 1.5 }}>
              <CountPicker
                counts={offeredCounts(total, props.keep)}
                value={keep}
                onSelected={(chosen) => {
                  setKeep(chosen);
                  // Closes the menu only. The new count shows in the dialog and still has to be
                  // confirmed with the main button.
                  closeMenu();
                }}
              />
              <CountryPill countries={() => countryCounts} chosen={countries} onChanged={setCountries} />
            </Box>
          )}
        >
          <Box sx={{ display: "flex", flexWrap: "wrap", justifyContent: "center", alignItems: "center", gap: 0.75 }}>
            {label}
            {countries.size > 0 && <CountryFlags countries={countries} />}
          </Box>
        </KeepButton>
        <Button startIcon={<ChecklistIcon />} onClick={() => answer(0)}>
          {texts.pickByHand}
        </Button>
      </Box>
    </AlertDialog>
  );
}
