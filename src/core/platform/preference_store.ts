export type PreferenceValue = boolean | number | string | readonly string[];

/**
 * The area "protected" holds secrets, and the device keeps it encrypted. If its key is lost, as after a backup was
 * restored on another phone, it loads as empty. If it is damaged, loading fails and the next write replaces it.
 */
export type PreferenceArea = "plain" | "protected";

export interface PreferenceStore {
  load(area: PreferenceArea): Promise<Record<string, PreferenceValue>>;
  /** Null removes the key. Writes are carried out in the order of their calls. */
  write(area: PreferenceArea, key: string, value: PreferenceValue | null): Promise<void>;
}
