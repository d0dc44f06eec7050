import { PreferencesNotifier } from "../../preferences/preferences_notifier.ts";

/** On when the user doesn't want to be warned any more. */
export const disableExperimentalFeatureNoticeProvider = PreferencesNotifier.createAutoDispose(
  "disable_experimental_feature_notice",
);
