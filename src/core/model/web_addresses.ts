const provider = import.meta.env.VITE_PROVIDER_SITE ?? "https://larkfell.example";
const source = import.meta.env.VITE_SOURCE ?? "https://code.example/korvane";

/** Where the provider and the app are on the web; a build can name other places. */
export const webAddresses = {
  provider,
  terms: `${provider}/terms`,
  privacy: `${provider}/privacy`,
  /** Where the provider's customers have their accounts. */
  portal: import.meta.env.VITE_PROVIDER_PORTAL ?? "https://portal.larkfell.example",
  source,
  license: `${source}/blob/main/LICENSE.md`,
  /** Has the newest version to download. */
  releases: import.meta.env.VITE_RELEASE_PAGE ?? "https://korvane.example/releases/",
  /** Has a form "bug_report.yaml". */
  newIssue: `${source}/issues/new`,
  /** Takes problem reports in a messenger; the path is its handle. */
  reportBot: import.meta.env.VITE_REPORT_BOT ?? "https://messenger.example/korvane_report_bot",
  supportMail: import.meta.env.VITE_SUPPORT_MAIL ?? "support@larkfell.example",
  /** A JSON list of subscriptions that everyone may use. */
  freeProfiles: import.meta.env.VITE_FREE_PROFILES ?? `${source}/raw/main/test.configs/free_configs`,
  /** Where the files lie that tell the core which addresses a routing rule is about. */
  ruleSets: import.meta.env.VITE_RULE_SETS ?? `${source}-geo/raw/main`,
  geosite: import.meta.env.VITE_GEOSITE ?? "https://code.example/geosite/raw/main",
  /** Files that name the apps to select in a region. */
  appLists: import.meta.env.VITE_APP_LISTS ?? "https://raw.code.example/korvane-app-lists/master",
  /** Takes changes to them. */
  newAppListIssue: `${import.meta.env.VITE_APP_LISTS_SOURCE ?? `${source}-app-lists`}/issues/new`,
  /** The tool with which the core analyses filtering. */
  filternetTool: import.meta.env.VITE_FILTERNET_TOOL ?? "https://code.example/filternet-report",
  /** Tells as JSON in which country the device's address is. */
  addressInfo: import.meta.env.VITE_ADDRESS_INFO ?? "https://address.larkfell.example/json",
};
