export type PreferenceValue = boolean | number | string | readonly string[];

/**
 * `protected` holds secrets: the device keeps that part encrypted. It is empty when its key got lost, as in a backup that
 * was restored on another phone: the app must start all the same. When it is damaged, loading it fails and the
 * next write begins it anew.
 */
export type PreferenceArea = "plain" | "protected";

export interface PreferenceStore {
  load(area: PreferenceArea): Promise<Record<string, PreferenceValue>>;
  /** Null removes the key. Writes are carried out in the order of their calls. */
  write(area: PreferenceArea, key: string, value: PreferenceValue | null): Promise<void>;
}
