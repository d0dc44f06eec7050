import { useTranslations } from "../../../core/localization/use_translations.ts";
import { type LogCategory, logCategories } from "../../../core/logger/log_category.ts";
import { type Level, shortName } from "../../../core/logger/log_level.ts";
import { DropdownChip } from "../../../core/widget/inputs/dropdown_chip.tsx";

interface Props {
  category: LogCategory | null;
  minLevel: Level;
  onCategory: (category: LogCategory | null) => void;
  onLevel: (level: Level) => void;
}

const categories = [null, ...(Object.keys(logCategories) as LogCategory[])];
/** One for each short name. */
const levels: readonly Level[] = ["FINEST", "FINE", "INFO", "WARNING", "SEVERE"];

/** Which records are shown, by who speaks and how much it matters. */
export function LogFilterBar({ category, minLevel, onCategory, onLevel }: Props) {
  const { common, pages } = useTranslations();
  return (
    <>
      <DropdownChip
        label={pages.logs.category}
        value={category}
        choices={categories}
        nameOf={(choice) => (choice ? logCategories[choice].label : common.all)}
        onPick={onCategory}
      />
      <DropdownChip label={pages.logs.level} value={minLevel} choices={levels} nameOf={shortName} onPick={onLevel} />
    </>
  );
}
