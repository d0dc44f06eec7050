/** A file with all that helps to find a fault. */
export interface DiagnosticsBundle {
  readonly path: string;
  /** Only the maker can read it. */
  readonly encrypted: boolean;
}
