import { randomInt } from "node:crypto";
import { BehaviorSubject, concatMap, defer, delay, filter, firstValueFrom, switchMap } from "rxjs";
import { expect, vi } from "vitest";
import type { Platform } from "../src/core/platform/platform.ts";
import type { ProviderContainer } from "../src/core/state/container.ts";
import { valueOrThrow } from "../src/core/utils/result.ts";
import type { ConnectionStatus } from "../src/features/connection/model/connection_status.ts";
import { connectionNotifierProvider } from "../src/features/connection/notifier/connection_notifier.ts";
import { activeProfileProvider } from "../src/features/profile/data/active_profile.ts";
import { profileRepositoryProvider } from "../src/features/profile/data/profile_repository.ts";
import { korvaneCoreServiceProvider } from "../src/korvanecore/korvane_core_service_provider.ts";
import { answerForTest, type DialogProps } from "./answer_for_test.ts";
import { startForTest } from "./start_for_test.ts";

/** The app with its core set up, and a user who taps the connect button and answers every dialog. */
export class ConnectionForTest {
  app!: ProviderContainer;
  /** The names of all statuses since the page was opened. */
  statuses: string[] = [];
  dialogs: DialogProps[] = [];
  answer: (dialog: DialogProps) => unknown = () => undefined;
  /** The methods of the host and the cores that were called, by name. */
  calls: string[] = [];
  /** The core's calls of this name are answered late. */
  slowCall = "";
  readonly #held = new BehaviorSubject("nothing");
  readonly #platform: Platform;
  /** Tests run side by side, and those in proxy mode would share one. */
  readonly #proxyPort = randomInt(17_500, 20_000);
  #page: symbol | undefined;

  constructor(platform: Platform) {
    this.#platform = platform;
  }

  /** Opens the page, or loads it again. What the page before it still waits for never comes. */
  async load(): Promise<void> {
    this.app?.dispose();
    this.#page = undefined;
    await this.#platform.preferences.write("plain", "mixed-port", this.#proxyPort);
    const app = await startForTest(this.#openPage());
    this.app = app;
    this.statuses = [];
    this.dialogs = [];
    this.calls = [];
    answerForTest(app, (dialog) => {
      this.dialogs.push(dialog);
      return this.answer(dialog);
    });
    app.listen(connectionNotifierProvider, (_, { value }) => this.statuses.push(String(value?.name)));
    await app.read(korvaneCoreServiceProvider).init();
    await app.read(connectionNotifierProvider.future);
  }

  /** A profile with one proxy, by its id. It becomes the active one. */
  async addProfile(name: string, headers = ""): Promise<string> {
    const profiles = await this.app.read(profileRepositoryProvider.future);
    const id = valueOrThrow(await profiles.addLocal(`${headers}\ntrojan://secret@vpn.example:443#${name}`));
    await vi.waitFor(() => expect(this.app.read(activeProfileProvider).value).toBeTruthy(), 10_000);
    return id;
  }

  get status(): ConnectionStatus | undefined {
    return this.app.read(connectionNotifierProvider).value;
  }

  /** The profile that the core runs, by the core's own words. */
  runningProfile(): Promise<string> {
    const core = this.app.read(korvaneCoreServiceProvider).coreInterface.bgClient;
    return core.getSystemInfo({}).then(
      ({ currentProfile }) => currentProfile,
      () => "nothing",
    );
  }

  tap(): Promise<void> {
    return this.app.read(connectionNotifierProvider.notifier).toggleConnection();
  }

  /** Has the calls of one name wait, until those of another one do. What the host tells is held as "events". */
  hold(name: string): void {
    this.#held.next(name);
  }

  #openPage(): Platform {
    const { channels, network } = this.#platform;
    const page = Symbol("page");
    this.#page = page;
    const pass = (name: string) => {
      this.calls.push(name);
      return firstValueFrom(this.#held.pipe(filter((held) => held !== name && this.#page === page)));
    };
    return {
      ...this.#platform,
      channels: {
        ...channels,
        invoke: async (channel, method, ...args) => {
          await pass(method);
          return channels.invoke(channel, method, ...args);
        },
        events: (channel) => channels.events(channel).pipe(concatMap((event) => pass("events").then(() => event))),
      },
      network: {
        ...network,
        request: (call, body) => {
          const name = call.url.split("/").at(-1) ?? "";
          const answer = defer(() => pass(name)).pipe(switchMap(() => network.request(call, body)));
          return name === this.slowCall ? answer.pipe(delay(300)) : answer;
        },
      },
    };
  }
}
