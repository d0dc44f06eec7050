import { PkgFlag } from "../../../core/db/tables.ts";

export const hasFlag = (flags: number, flag: PkgFlag): boolean => (flags & flag) !== 0;

/** What the app's check box shows: null leaves it to the automatic selection. */
export function checkboxValue(flags: number): boolean | null {
  if (hasFlag(flags, PkgFlag.forceDeselection)) return false;
  if (hasFlag(flags, PkgFlag.userSelection)) return true;
  return hasFlag(flags, PkgFlag.autoSelection) ? null : false;
}

/** A tap leads from automatic to off to on and back; an app that isn't selected automatically is just on or off. */
export function flagsAfterTap(flags: number): number {
  const { userSelection, forceDeselection, autoSelection } = PkgFlag;
  const isOn = checkboxValue(flags);
  if (!hasFlag(flags, autoSelection)) return isOn ? 0 : userSelection;
  if (isOn === null) return autoSelection | forceDeselection;
  return isOn ? autoSelection : autoSelection | userSelection;
}
