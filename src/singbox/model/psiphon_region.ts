import type { Translations } from "../../core/localization/translations.ts";
