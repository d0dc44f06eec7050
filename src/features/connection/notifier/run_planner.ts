import { debounceTime, EMPTY, filter, fromEvent, merge } from "rxjs";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import type { Ref } from "../../../core/state/ref.ts";
import { exceptionHandler } from "../../../core/utils/exception_handler.ts";
import { success, valueOrThrow } from "../../../core/utils/result.ts";
import { sameValue } from "../../../core/utils/same_value.ts";
import type { ChainMode } from "../../../singbox/model/chain_mode.ts";
import {
  asConnectionFailure,
  type ConnectionFailure,
  MissingPsiphonLicense,
  MissingWarpLicense,
} from "../../../singbox/model/connection_failure.ts";
import { activeProfileProvider } from "../../profile/data/active_profile.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { connectionRepositoryProvider, type Wish } from "../data/connection_repository.ts";
import type { Run } from "../model/run.ts";

/** What the tunnel shall run, or why it can't. A `problem` beside a run is something that the run has to do without. */
export type Plan = { readonly profileId: string } & (
  | { readonly run: Run; readonly problem?: ConnectionFailure | undefined }
  | { readonly run?: undefined; readonly problem: ConnectionFailure }
);

interface PlanOptions {
  /** What the tunnel runs, or ran until a moment ago. It goes on with that if the user declines something new. */
  readonly current: Run | null;
  /** Leaves out what the user would have to be asked for, if the tunnel can go on without it. */
  readonly isQuiet?: boolean;
}

/** Thrown when the user wants something else by now. */
const outdated = Symbol("outdated");

/**
 * Finds out what the tunnel shall run by now, and gets what is missing for it: the consent to a hop's terms, and a lost
 * file. Both take time, so a newer wish puts an end to them.
 */
export class RunPlanner {
  readonly #ref: Ref;
  /** The engines whose hops this tunnel leaves out, because nobody has accepted their terms. */
  readonly #declined = new Set<ChainMode>();

  constructor(ref: Ref) {
    this.#ref = ref;
  }

  /** A new tunnel asks again for what was declined. */
  forgetAnswers(): void {
    this.#declined.clear();
  }

  /** Whether a plan takes neither a question nor a download. */
  async isAtHand(): Promise<boolean> {
    const wish = await this.#repository.readWish().catch(() => null);
    return !wish || (wish.options !== undefined && wish.content !== null && !this.#engineToAskFor(wish));
  }

  /** None without an active profile, and after `cancel`. */
  async plan(cancel: AbortSignal, { current, isQuiet = false }: PlanOptions): Promise<Plan | null> {
    let wish: Wish | null = null;
    // The profile whose terms were being asked for when something else changed. They count as declined, so that the change
    // doesn't wait for an answer, too.
    let withdrawn: string | undefined;
    for (;;) {
      try {
        wish = await this.#repository.readWish();
        if (!wish || cancel.aborted) return null;
        const isWithdrawn = withdrawn === wish.profile.id;
        return await this.#complete(wish, { current, isQuiet, isWithdrawn }, cancel);
      } catch (error) {
        if (cancel.aborted) return null;
        const profileId = (wish?.profile ?? { id: current?.profileId ?? "" }).id;
        if (error !== outdated) return { profileId, problem: asConnectionFailure(error) };
        withdrawn = current && wish && this.#engineToAskFor(wish) ? profileId : undefined;
      }
    }
  }

  async #complete(
    wish: Wish,
    { current, isQuiet, isWithdrawn }: Required<PlanOptions> & { readonly isWithdrawn: boolean },
    cancel: AbortSignal,
  ): Promise<Plan> {
    const { profile } = wish;
    if (!wish.options) throw wish.problem;
    let { options } = wish;
    let problem: ConnectionFailure | undefined;
    const engine = this.#engineToAskFor(wish);
    if (engine) {
      const own = current?.profileId === profile.id ? current : null;
      const isLeftOut = own && (isQuiet || this.#declined.has(engine));
      const ask = (signal: AbortSignal) => this.#ask(engine, signal, { isUrgent: current !== null });
      if (isLeftOut || isWithdrawn || !(await this.#whileWanted(wish, cancel, ask))) {
        if (!isLeftOut) problem = engine === "warp" ? new MissingWarpLicense() : new MissingPsiphonLicense();
        if (!own) throw problem;
        if (!isQuiet) this.#declined.add(engine);
        options = options.withHopOf(own.options);
      }
    }
    const restore = (signal: AbortSignal) => this.#repository.restoreContent(profile, signal);
    const content = wish.content ?? (await this.#whileWanted(wish, cancel, restore));
    return { profileId: profile.id, run: { profileId: profile.id, name: profile.name, content, options }, problem };
  }

  #engineToAskFor({ options }: Wish): ChainMode | null {
    const engine = options?.chainModeInUse;
    return engine && !this.#ref.read(dialogNotifierProvider).hasChainConsent(engine) ? engine : null;
  }

  /** While a tunnel runs, the screens name what it doesn't run yet. So who leaves the app over the question says no. */
  async #ask(engine: ChainMode, cancel: AbortSignal, { isUrgent }: { readonly isUrgent: boolean }): Promise<boolean> {
    const { device } = this.#ref.read(platformProvider);
    const isAway = device.lifecycle().pipe(
      debounceTime(1000), // a tap on the widget comes before the news that the app is back
      filter((state) => state === "paused"),
    );
    const end = new AbortController();
    const watch = merge(fromEvent(cancel, "abort"), isUrgent ? isAway : EMPTY).subscribe(() => end.abort());
    return this.#ref
      .read(dialogNotifierProvider)
      .askChainConsent(engine, end.signal)
      .finally(() => watch.unsubscribe());
  }

  /** Ends the work as soon as the user wants something else. Fails with `outdated` if the wish is another one by then. */
  async #whileWanted<T>(wish: Wish, cancel: AbortSignal, work: (signal: AbortSignal) => Promise<T>): Promise<T> {
    const end = new AbortController();
    const stop = () => end.abort();
    cancel.addEventListener("abort", stop);
    // An update of the profile is no new wish of the user's.
    const { container } = this.#ref;
    const endWatches = [
      container.listen(activeProfileProvider, (_, { value }) => value?.id !== wish.profile.id && stop()),
      container.listen(ConfigOptions.singboxConfigOptions, (before, { value }) => {
        if (before?.value && !sameValue(before.value, value)) stop();
      }),
    ];
    const result = await exceptionHandler(
      async () => success(await work(end.signal)),
      (error) => error,
    );
    for (const endWatch of endWatches) endWatch();
    if (end.signal.aborted || !sameWish(wish, await this.#repository.readWish())) throw outdated;
    return valueOrThrow(result);
  }

  get #repository() {
    return this.#ref.read(connectionRepositoryProvider);
  }
}

const sameWish = (a: Wish, b: Wish | null) =>
  a.profile.id === b?.profile.id && a.profile.name === b.profile.name && sameValue(a.options, b.options);
