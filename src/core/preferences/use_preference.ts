import { useWatch } from "../state/react.tsx";
import type { Preference } from "./preferences_notifier.ts";

/** `const [isOn, store] = usePreference(Preferences.hapticFeedback)`; `store` answers whether it could. */
export function usePreference<T>(preference: Preference<T>): readonly [T, (value: T) => Promise<boolean>] {
  const notifier = useWatch(preference.notifier);
  return [useWatch(preference), (value) => notifier.update(value)];
}
