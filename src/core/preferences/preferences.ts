/*
 * Ties each setting's storage key to its default and to the form in which the value is stored.
 * Where the default alone tells that form, as with a boolean or a list of strings, none is given;
 * choices from a fixed set, pairs, dates and values that may be null bring their own. A parser
 * here returns null for text it can't use, and the entry then falls back to the default. Changing
 * a key or a form cuts the app off from values already stored, unless a migration step converts
 * them.
 */
import { regions } from "../localization/region.ts";
import { type LogCategory, logCategories } from "../logger/log_category.ts";
import { type Level, logLevels } from "../logger/log_level.ts";
import { appProxyModes } from "../model/app_proxy_mode.ts";
import { type ProfilesSortChoice, profilesSorts, sortModes } from "../model/profiles_sort.ts";
import { parseIso, toLocalIso } from "../utils/format/local_iso.ts";
import { PreferencesNotifier } from "./preferences_notifier.ts";
import { asText, oneOf, optional, type StoredForm } from "./stored_form.ts";

/**
 * `create` works apart from its class because it names the classes it needs and doesn't use
 * `this`.
 */
const { create } = PreferencesNotifier;

/** What closing the main window does. */
const actionsAtClosing = ["ask", "hide", "exit"] as const;

const newestFirst: ProfilesSortChoice = { by: "lastUpdate", mode: "descending" };
const profilesSort = asText<ProfilesSortChoice>(
  (text) => {
    // Only the first and the last part count. "name:ascending" gives both halves, while in "name"
    // the same word is first and last, and as it is no sort mode, the result is null.
    const parts = text.split(":");
    const by = profilesSorts.find((name) => name === parts[0]);
    const mode = sortModes.find((name) => name === parts.at(-1));
    return by && mode ? { by, mode } : null;
  },
  ({ by, mode }) => `${by}:${mode}`,
);

/** Such as "868.0,668.0". */
const numberPair = asText<readonly [number, number]>(
  (text) => {
    // Both numbers must be there and fill the whole text, so "wide,high" gives null. A minus sign
    // is allowed, and the decimals may be missing: "868,668" reads like "868.0,668.0".
    const parts = /^(-?\d+(?:\.\d+)?),(-?\d+(?:\.\d+)?)$/.exec(text);
    return parts && [Number(parts[1]), Number(parts[2])];
  },
  (pair) => pair.map((number) => (Number.isInteger(number) ? number.toFixed(1) : number)).join(","),
);

/** Stored as "" when records of all categories are shown. */
const logCategory = oneOf(["", ...(Object.keys(logCategories) as LogCategory[])]);
/**
 * `parse` turns the stored "" into null, which `PreferencesEntry.read` can't tell from a missing
 * value, so it answers with the default. That comes out right only as long as the default of
 * `logFilterCategory` is null too.
 */
const categoryOrEmpty: StoredForm<LogCategory | null> = {
  parse: (stored) => logCategory.parse(stored) || null,
  format: (category) => category ?? "",
};

/**
 * The text is local time with milliseconds and no offset, such as "2025-01-02T15:04:05.000".
 */
const dateTime = asText(parseIso, toLocalIso);

/** General settings and one-off flags, one stored key each. */
export const Preferences = {
  introCompleted: create("intro_completed", false),
  loggedIn: create("larkfell_logged_in", false),
  portalToken: create("larkfell_portal_token", "", { area: "protected" }),
  portalEmail: create("larkfell_portal_email", ""),
  startedByUser: create("started_by_user", false, { isQuiet: true }),
  disableMemoryLimit: create("disable_memory_limit", true),
  storeReviewedByUser: create("store_reviewed_by_user", false, { isQuiet: true }),
  autoModeSelectPending: create("auto_mode_select_pending", false, { isQuiet: true }),
  hapticFeedback: create("haptic_feedback", true),
  reduceAnimations: create("reduce_animations", false),
  showSleepingProxies: create("show_sleeping_proxies", true),
  quickSettingsItems: create<readonly string[]>("quick_settings_items", ["mode", "lan", "extra", "unblocker"]),
  profilesSort: create("profiles_sort", newestFirst, { form: profilesSort }),
  warpConsentGiven: create("warp-consent-given", false),
  psiphonConsentGiven: create("psiphon-consent-given", false),
  perAppProxyEnabled: create("per_app_proxy_enabled", false),
  perAppProxyMode: create("per_app_proxy_mode", "exclude", { form: oneOf(appProxyModes) }),
  includeApps: create<readonly string[]>("per_app_proxy_include_list", []),
  excludeApps: create<readonly string[]>("per_app_proxy_exclude_list", []),
  autoAppsSelectionRegion: create("auto_apps_selection_region", null, { form: optional(oneOf(regions)) }),
  autoAppsSelectionLastUpdate: create("auto_apps_selection_last_update", null, {
    form: optional(dateTime),
    isQuiet: true,
  }),
  autoAppsSelectionOffByUser: create("auto_apps_selection_off_by_user", false),
  lastSeenCrashReport: create("last_seen_crash_report", "", { isQuiet: true }),
  lastSeenCrashAt: create("last_seen_crash_at", "", { isQuiet: true }),
  crashReportsVersion: create("crash_reports_version", "", { isQuiet: true }),
  logFilterLevel: create("log-filter-level", "WARNING", { form: oneOf(Object.keys(logLevels) as Level[]) }),
  logFilterCategory: create("log-filter-category", null, { form: categoryOrEmpty }),
  logBufferSize: create("log-buffer-size", 1000),
  actionAtClose: create("action_at_close", "ask", { form: oneOf(actionsAtClosing) }),
  keepInDock: create("keep_in_dock", false),
  windowSize: create("window_size", [868, 668], { form: numberPair }),
  windowPosition: create("window_position", null, { form: optional(numberPair) }),
  windowMaximized: create("window_maximized", false),
};
