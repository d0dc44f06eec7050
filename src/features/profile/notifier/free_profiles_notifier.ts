/*
 * Downloads a public list of profiles from GitHub and narrows it to the user's region. The
 * filtered provider builds on the full one, so a change of region filters again, while a change of
 * proxy or core downloads again. With a dispose delay of 0 neither list is kept once nobody
 * listens.
 */
import { fetchFromGithub } from "../../../core/http_client/fetch_from_github.ts";
import { appLogger } from "../../../core/logger/logger.ts";
import { webAddresses } from "../../../core/model/web_addresses.ts";
import { asyncProvider } from "../../../core/state/provider.ts";
import { decodeTextBytes } from "../../../core/utils/text/decode_text.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { readFreeProfiles } from "../model/free_profile.ts";

const logger = appLogger("FreeProfilesNotifier");

/** The subscriptions that everyone may use; downloaded each time that somebody wants to see them. */
export const freeProfilesNotifierProvider = asyncProvider(
  async (ref) => {
    // The value isn't used here; watching it repeats the download when the setting changes.
    ref.watch(ConfigOptions.githubProxy);
    ref.watch(korvaneCoreServiceProvider);
    const { statusCode, body } = await fetchFromGithub(ref, webAddresses.freeProfiles);
    if (statusCode === 200) return readFreeProfiles(JSON.parse(decodeTextBytes(body)));
    // Another status is logged and shown as an empty list. Errors thrown by the download or the
    // parsing reach the reader instead.
    logger.error(`download of the free profiles failed: HTTP ${statusCode}`);
    return [];
  },
  { disposeDelay: 0 },
);

/** Those that are meant for the user's region. */
export const freeProfilesFilteredByRegionProvider = asyncProvider(
  async (ref) => {
    const own = ref.watch(ConfigOptions.region);
    const all = await ref.watch(freeProfilesNotifierProvider.future);
    return all.filter(({ region }) => region.length === 0 || region.includes(own));
  },
  { disposeDelay: 0 },
);
