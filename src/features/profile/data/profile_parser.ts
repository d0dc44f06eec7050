import type { Files } from "../../../core/platform/files.ts";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { provider } from "../../../core/state/provider.ts";
import type { LocalProfileEntity, ProfileEntity, RemoteProfileEntity } from "../model/profile_entity.ts";
import type { ProfileFailure } from "../model/profile_failure.ts";
import { type ReceivedHeaders, ReceivedSubscription } from "../model/received_subscription.ts";
import type { UserOverride } from "../model/user_override.ts";
import { plainContent, startOf } from "./subscription_content.ts";
import { withDetails } from "./subscription_details.ts";
import {
  type DownloadOptions,
  type SubscriptionDownloader,
  subscriptionDownloaderProvider,
} from "./subscription_downloader.ts";
import { groupHeaders, populateHeaders } from "./subscription_headers.ts";

/** A profile as its content describes it, and what came for it. */
export interface ParsedProfile<T extends ProfileEntity> {
  readonly profile: T;
  readonly received: ReceivedSubscription;
  /** Why a subscription that the content links to is missing in it. */
  readonly linkFailure?: ProfileFailure | undefined;
}

const partSize = 256 * 1024;

type Parsing<T extends ProfileEntity> = Promise<ParsedProfile<T>>;

/**
 * Reads profiles from links and contents. What the core shall check then lies in the profile's temporary file. Throws a
 * `ProfileFailure` for a failed download.
 */
export class ProfileParser {
  readonly #files: Files;
  readonly #downloader: SubscriptionDownloader;

  constructor(files: Files, downloader: SubscriptionDownloader) {
    this.#files = files;
    this.#downloader = downloader;
  }

  /** Downloads a subscription for a new profile. */
  addRemote(
    url: string,
    id: string,
    tempPath: string,
    userOverride: UserOverride | null,
    options?: DownloadOptions,
  ): Parsing<RemoteProfileEntity> {
    const details = { options: null, subInfo: null, webPageUrl: null, supportUrl: null };
    return this.updateRemote({ ...newProfile(id, userOverride), type: "remote", url, ...details }, tempPath, options);
  }

  /** Downloads a profile's subscription again. */
  async updateRemote(
    profile: RemoteProfileEntity,
    tempPath: string,
    options: DownloadOptions = {},
  ): Parsing<RemoteProfileEntity> {
    const { body, headers } = await this.#downloader.download(profile.url, options);
    return this.#parse(profile, body, tempPath, groupHeaders(headers), options.cancel);
  }

  addLocal(
    content: string,
    id: string,
    tempPath: string,
    userOverride: UserOverride | null,
    cancel?: AbortSignal,
  ): Parsing<LocalProfileEntity> {
    const profile: LocalProfileEntity = { ...newProfile(id, userOverride), type: "local" };
    return this.#parse(profile, new TextEncoder().encode(content), tempPath, {}, cancel);
  }

  /** Other content for a profile, taken as it is: neither are headers read from it nor links in it downloaded. */
  async offlineUpdate<T extends ProfileEntity>(profile: T, content: string, tempPath: string): Parsing<T> {
    const bytes = new TextEncoder().encode(content);
    await this.#write(tempPath, bytes);
    return {
      profile: withDetails({ ...profile, lastUpdate: new Date() }, content),
      received: new ReceivedSubscription(bytes),
    };
  }

  async #parse<T extends ProfileEntity>(
    profile: T,
    bytes: Uint8Array,
    tempPath: string,
    headers: ReceivedHeaders,
    cancel?: AbortSignal,
  ): Parsing<T> {
    const content = await plainContent(bytes);
    const { content: expanded, linkFailure } = await this.#downloader.expandLinks(content, cancel);
    await this.#write(tempPath, expanded === content ? bytes : expanded);
    const populatedHeaders = populateHeaders(startOf(content), headers);
    return {
      profile: withDetails({ ...profile, populatedHeaders, lastUpdate: new Date() }, startOf(expanded)),
      received: new ReceivedSubscription(bytes, headers),
      linkFailure,
    };
  }

  /** In parts, between which the page can answer the user. */
  async #write(path: string, content: Uint8Array): Promise<void> {
    await this.#files.write(path, content.subarray(0, partSize));
    for (let start = partSize; start < content.length; start += partSize) {
      await this.#files.append(path, content.subarray(start, start + partSize));
    }
  }
}

const newProfile = (id: string, userOverride: UserOverride | null) => ({
  id,
  active: true,
  name: "",
  lastUpdate: new Date(),
  populatedHeaders: null,
  userOverride,
  pinned: false,
});

export const profileParserProvider = provider(
  (ref) => new ProfileParser(ref.watch(platformProvider).files, ref.watch(subscriptionDownloaderProvider)),
);
