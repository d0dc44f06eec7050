/*
 * Builds the app's provider container with the platform and the two proxy providers already filled
 * in. The caller's overrides come last, and because the container puts the list into a Map, a
 * later entry for the same provider replaces the one given here.
 */
import { ConfigOptions } from "../../features/settings/data/config_options.ts";
import { githubProxyProvider } from "../../korvanecore/korvane_core_service_provider.ts";
import { localProxyProvider } from "../http_client/http_client_provider.ts";
import type { Platform } from "../platform/platform.ts";
import { platformProvider } from "../platform/platform_provider.ts";
import { type ContainerOptions, ProviderContainer } from "../state/container.ts";
import type { Override, Provider } from "../state/provider.ts";
import type { Ref } from "../state/ref.ts";

/** The app's one container. What the foundation takes from the features above it is handed in here. */
export const createContainer = (platform: Platform, { overrides = [], ...options }: ContainerOptions = {}) =>
  new ProviderContainer({
    ...options,
    overrides: [
      fill(platformProvider, () => platform),
      fill(githubProxyProvider, (ref) => ref.watch(ConfigOptions.githubProxy)),
      fill(localProxyProvider, (ref) => ({
        port: ref.watch(ConfigOptions.mixedPort),
        secret: ref.watch(ConfigOptions.localProxyAuth) ? ref.watch(ConfigOptions.lanSharingPassword) : "",
      })),
      ...overrides,
    ],
  });

/**
 * Each call of the factory returns a fresh builder object. An element stores itself in its
 * builder's `element` field, so two containers must not share one.
 */
const fill = <T>(provider: Provider<T>, build: (ref: Ref) => T): Override => provider.overrideWith(() => ({ build }));
