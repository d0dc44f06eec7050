/*
 * Lists the overrides that feed the proxy providers from the settings. Both builds watch their
 * options, so a changed option makes them outdated.
 */
import { ConfigOptions } from "../../features/settings/data/config_options.ts";
import { githubProxyProvider } from "../../korvanecore/korvane_core_service_provider.ts";
import { localProxyProvider } from "../http_client/http_client_provider.ts";
import type { Override } from "../state/provider.ts";

/** What the foundation and the core link take from the connection options. */
export const optionOverrides: readonly Override[] = [
  githubProxyProvider.overrideWith(() => ({ build: (ref) => ref.watch(ConfigOptions.githubProxy) })),
  localProxyProvider.overrideWith(() => ({
    // The password is watched only while `localProxyAuth` is on; until then a change to it causes
    // no rebuild.
    build: (ref) => ({
      port: ref.watch(ConfigOptions.mixedPort),
      secret: ref.watch(ConfigOptions.localProxyAuth) ? ref.watch(ConfigOptions.lanSharingPassword) : "",
    }),
  })),
];
