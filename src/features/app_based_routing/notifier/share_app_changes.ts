import { readTranslations } from "../../../core/localization/translations_provider.ts";
import { appInfoProvider } from "../../../core/model/app_info_provider.ts";
import { AppProxyMode } from "../../../core/model/app_proxy_mode.ts";
import { webAddresses } from "../../../core/model/web_addresses.ts";
import { shareAsFile } from "../../../core/notification/share_as_file.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import type { Reader } from "../../../core/state/ref.ts";
import { uriUtilsProvider } from "../../../core/utils/device/uri_utils.ts";
import { reportSystem } from "../../common/data/report_link.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { installedAppsProvider } from "../data/installed_apps.ts";
import { AppListContribution } from "../model/app_list_contribution.ts";

/** What the user's choice has and the automatic selection lacks, and the other way round. */
export interface AppChanges {
  readonly added: readonly string[];
  readonly removed: readonly string[];
}

/** Opens an issue for the makers' list, already written. */
export function shareOnGithub(ref: Reader, { added, removed }: AppChanges): Promise<boolean> {
  const mode = AppProxyMode.present(ref.read(Preferences.perAppProxyMode), readTranslations(ref));
  const changes = JSON.stringify({ addedPkgs: added, removedPkgs: removed }, null, 2);
  const issue = { title: `${ref.read(ConfigOptions.region)} | ${mode}`, body: `\`\`\`\n${changes}\n\`\`\`` };
  return ref.read(uriUtilsProvider).tryLaunch(`${webAddresses.newAppListIssue}?${new URLSearchParams(issue)}`);
}

/** Offers a file that the user can send to the makers' bot. */
export async function shareWithBot(ref: Reader, { added, removed }: AppChanges): Promise<void> {
  const { version, buildNumber } = await ref.read(appInfoProvider.future);
  const { os, version: osVersion } = await reportSystem(ref);
  const apps = await ref.read(installedAppsProvider.future);
  const contribution: AppListContribution = {
    region: ref.read(ConfigOptions.region),
    mode: ref.read(Preferences.perAppProxyMode),
    addedPkgs: added,
    removedPkgs: removed,
    names: new Map(apps.map(({ packageName, name }) => [packageName, name])),
    app: { version, build: buildNumber },
    os: { name: os, version: osVersion },
    createdAt: new Date(),
  };
  await shareAsFile(ref, AppListContribution.fileName(contribution), AppListContribution.encode(contribution), {
    mimeType: "application/json",
    message: AppListContribution.caption(contribution),
  });
}
