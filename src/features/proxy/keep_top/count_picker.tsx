import { useTranslations } from "../../../core/localization/use_translations.ts";
import { ChipChoice } from "../../../core/widget/inputs/chip_choice.tsx";

interface Props {
  counts: readonly number[];
  /** One of the counts, -2 for all that work, or -1 for all. */
  value: number;
  onSelected: (value: number) => void;
}

/** How many proxies stay awake. */
export function CountPicker({ counts, value, onSelected }: Props) {
  const { howMany, answering, everyOne } = useTranslations().dialogs.keepTop;
  const names = new Map([
    [-2, answering],
    [-1, everyOne],
  ]);
  return (
    <ChipChoice
      title={howMany}
      options={[...counts, ...names.keys()]}
      selected={value}
      label={(count) => names.get(count) ?? String(count)}
      onPick={onSelected}
    />
  );
}

/** The usual counts that leave some of the proxies asleep, and the one in force. */
export const offeredCounts = (total: number, current: number): readonly number[] =>
  [...new Set([3, 5, 10, 20, 50, 100, current])]
    .filter((count) => count >= 1 && count < total)
    .toSorted((a, b) => a - b);
