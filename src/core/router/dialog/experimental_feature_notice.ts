import { PreferencesNotifier } from "../../preferences/preferences_notifier.ts";

/** This preference is true when the user has turned the warning off. */
export const disableExperimentalFeatureNoticeProvider = PreferencesNotifier.createAutoDispose(
  "disable_experimental_feature_notice",
);
