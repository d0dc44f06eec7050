import { useWatch } from "../state/react.tsx";
import { english, type Translations } from "./translations.ts";
import { translationsProvider } from "./translations_provider.ts";

/** `const t = useTranslations()`: the view is drawn again when the language changes. */
export function useTranslations(): Translations {
  return useWatch(translationsProvider, ({ value }) => value ?? english);
}
