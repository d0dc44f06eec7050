/** What the user wants when a link is added that is stored already. */
export type DuplicateProfileChoice = "useExisting" | "addCopy";
