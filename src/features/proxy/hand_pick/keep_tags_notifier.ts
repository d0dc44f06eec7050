import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import { Notifier } from "../../../core/state/notifier.ts";
import { notifierProvider } from "../../../core/state/provider.ts";
import { toggled } from "../../../core/utils/toggled.ts";
import { momentaryChoicesProvider } from "../../connection/data/momentary_choices.ts";
import type { ProfileEntity } from "../../profile/model/profile_entity.ts";
import type { ProfileProxy } from "../../profile/model/profile_proxy.ts";
import { keepTopNotifierProvider } from "../keep_top/keep_top_notifier.ts";
import { KeepTopProfile } from "../keep_top/keep_top_profile.ts";
import { fastestProxies } from "../model/outbound_order.ts";
import type { Tally } from "../model/proxy_kinds.ts";
import { runningProxiesProvider } from "../notifier/running_proxies.ts";
import { type Candidate, type CandidateStatus, candidatesOf, type RegionGroups } from "./candidate.ts";
import {
  type CandidateSort,
  type Facet,
  type FacetFilter,
  passing,
  search,
  sortCandidates,
  talliesOf,
} from "./candidate_filter.ts";
import { type TagTestsNotifier, tagTestsNotifierProvider } from "./tag_tests_notifier.ts";

interface Choices {
  readonly chosen: ReadonlySet<string>;
  readonly query: string;
  readonly filter: FacetFilter;
  /** The chosen ones are shown whatever the filter says. */
  readonly isChosenShown: boolean;
  readonly sort: CandidateSort;
}

interface Situation {
  /** Whether a core runs that knows proxies. */
  readonly isLive: boolean;
  /** All proxies of the profile in its order. */
  readonly candidates: readonly Candidate[];
  readonly regionGroups: RegionGroups;
  /** How many the core has not loaded. */
  readonly asleep: number;
  /** Whether the core was asked to load all. */
  readonly isWoken: boolean;
}

export interface KeepTagsState extends Choices, Situation {
  readonly shown: readonly Candidate[];
  /** How many proxies each value would show. */
  readonly tallies: Readonly<Record<Facet, Tally>>;
}

/** What the user picks from a profile's proxies, and what of them is on show meanwhile. */
export class KeepTagsNotifier extends Notifier<KeepTagsState> {
  readonly #profile: ProfileEntity;
  readonly #proxies: readonly ProfileProxy[];
  #choices: Choices;
  #wasLive = false;

  constructor(profile: ProfileEntity, proxies: readonly ProfileProxy[]) {
    super();
    this.#profile = profile;
    this.#proxies = proxies;
    const tags = new Set(proxies.map(({ tag }) => tag));
    this.#choices = {
      chosen: new Set(KeepTopProfile.keepTags(profile).filter((tag) => tags.has(tag))),
      query: "",
      filter: { region: new Set(), protocol: new Set(), transport: new Set(), status: new Set(["answering"]) },
      isChosenShown: true,
      sort: "profile",
    };
  }

  build(): KeepTagsState {
    const { ref } = this;
    ref.watch(tagTestsNotifierProvider.notifier); // keeps it alive
    const running = ref.watch(runningProxiesProvider);
    const isLive = running.size > 0;
    const { candidates, regionGroups } = candidatesOf(this.#proxies, running);
    const asleep = candidates.filter(({ status }) => status === "paused").length;
    const isWoken = ref.watch(momentaryChoicesProvider)?.profileId === this.#profile.id;
    if (isLive && !this.#wasLive && asleep > 0 && !isWoken) this.wake();
    this.#wasLive = isLive;
    return this.#view({ isLive, candidates, regionGroups, asleep, isWoken });
  }

  /** Comparing thousands of proxies would take longer than drawing the few that are seen. */
  isSame(): boolean {
    return false;
  }

  /** What the dialog answers: the chosen tags in the profile's order. */
  confirm(): readonly string[] {
    this.#tests.stopSpeedTests(); // whoever asked has the core load just these
    const { candidates, chosen } = this.state;
    return tagsOf(candidates.filter(({ tag }) => chosen.has(tag)));
  }

  toggle(tag: string): void {
    this.#choose(toggled(this.state.chosen, tag));
  }

  selectAll(): void {
    const { chosen, shown } = this.state;
    this.#choose([...chosen, ...tagsOf(shown)]);
  }

  /** Of the shown ones, in place of what was chosen. */
  selectFastest(count: number): void {
    this.#choose(fastestProxies(infosOf(this.state.shown), count));
  }

  clear(): void {
    this.#choose([]);
  }

  setQuery(query: string): void {
    this.#change({ query });
  }

  setSort(sort: CandidateSort): void {
    this.#change({ sort });
  }

  setFilter(facet: Facet, values: ReadonlySet<string>): void {
    this.#change({ filter: { ...this.state.filter, [facet]: values } });
  }

  /** Who asks for those that answer wants to know of each whether it does. */
  flipStatus(status: CandidateStatus): void {
    const { candidates, filter, isLive, query } = this.state;
    const statuses = toggled(filter.status, status);
    this.setFilter("status", statuses);
    if (status !== "answering" || !statuses.has(status) || !isLive) return;
    const untested = infosOf(passing(search(candidates, query), filter, "status")).filter(
      ({ urlTestDelay }) => urlTestDelay === 0,
    );
    void this.#tests.pingTags(tagsOf(untested));
  }

  flipChosen(): void {
    this.#change({ isChosenShown: !this.state.isChosenShown });
  }

  /** Has the core load all proxies: those that it lets sleep can't be tested. */
  wake(): void {
    void this.ref.read(keepTopNotifierProvider.notifier).wakeAll(this.#profile);
  }

  /** Unless an answer was stored, the woken proxies go back to sleep. */
  leave(): void {
    this.#tests.stopSpeedTests();
    void this.ref.read(keepTopNotifierProvider.notifier).restore();
  }

  async ping(): Promise<void> {
    await this.#tests.pingTags(tagsOf(infosOf(this.state.shown)));
  }

  /** Lets the user decide whether the shown or the chosen ones are tested. */
  async speedTest(): Promise<void> {
    const { candidates, chosen, shown } = this.state;
    const targets = { chosen: infosOf(candidates.filter(({ tag }) => chosen.has(tag))), shown: infosOf(shown) };
    const dialogs = this.ref.read(dialogNotifierProvider);
    const target = await dialogs.showPickerSpeedTest(targets.chosen.length, targets.shown.length);
    if (target) await this.#tests.speedTestTags(tagsOf(targets[target]));
  }

  get #tests(): TagTestsNotifier {
    return this.ref.read(tagTestsNotifierProvider.notifier);
  }

  #choose(tags: Iterable<string>) {
    this.#change({ chosen: new Set(tags) });
  }

  #change(changes: Partial<Choices>) {
    this.#choices = { ...this.#choices, ...changes };
    this.state = this.#view(this.state);
  }

  #view(situation: Situation): KeepTagsState {
    const { chosen, filter, isChosenShown, query, sort } = this.#choices;
    const { candidates } = situation;
    const found = search(candidates, query);
    const passed = new Set(passing(found, filter));
    const shown = candidates.filter((proxy) => passed.has(proxy) || (isChosenShown && chosen.has(proxy.tag)));
    return {
      ...situation,
      ...this.#choices,
      shown: sortCandidates(shown, sort),
      tallies: talliesOf(found, filter),
    };
  }
}

/** For one dialog. */
export const keepTagsNotifierProvider = (profile: ProfileEntity, proxies: readonly ProfileProxy[]) =>
  notifierProvider(() => new KeepTagsNotifier(profile, proxies), { disposeDelay: 0 });

const tagsOf = (proxies: readonly { readonly tag: string }[]) => proxies.map(({ tag }) => tag);
const infosOf = (candidates: readonly Candidate[]) => candidates.flatMap(({ info }) => info ?? []);
