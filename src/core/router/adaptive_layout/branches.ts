import { FocusScope } from "../../widget/focus/focus_scope.ts";

/** The shell's branches, each with a stack of pages of its own. */
export type BranchName = "home" | "profiles" | "settings" | "logs" | "about";

/** Returns a layout's branches in the order of the navigation bar or rail. Home is always first. */
export function branchesOf(isMobile: boolean, showProfiles: boolean): readonly BranchName[] {
  if (isMobile) return ["home", "settings"];
  return showProfiles ? ["home", "profiles", "settings", "logs", "about"] : ["home", "settings", "logs", "about"];
}

export const branchesScope: Readonly<Record<BranchName, FocusScope>> = {
  home: new FocusScope(),
  profiles: new FocusScope(),
  settings: new FocusScope(),
  logs: new FocusScope(),
  about: new FocusScope(),
};
