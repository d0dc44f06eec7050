/** What is known of an app in one mode, as the bits of one number. The user's own two exclude each other. */
export const PkgFlag = {
  userSelection: 1,
  /** The user keeps it off, whatever the automatic selection says. */
  forceDeselection: 2,
  autoSelection: 4,
} as const;

export type PkgFlag = (typeof PkgFlag)[keyof typeof PkgFlag];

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
