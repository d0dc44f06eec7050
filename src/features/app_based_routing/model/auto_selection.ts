/** What became of the download of a list of apps. */
export type AutoSelection =
  | { readonly result: "success"; readonly packages: ReadonlySet<string> }
  /** There is no list for the mode and region; the host refuses us or can't be reached; anything else. */
  | { readonly result: "notFound" | "unreachable" | "failure" };

export type AutoSelectionResult = AutoSelection["result"];
