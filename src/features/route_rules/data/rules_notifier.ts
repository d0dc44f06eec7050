import { create, fromBinary, toBinary } from "@bufbuild/protobuf";
import { appDirectoriesProvider } from "../../../core/directories/app_directories_provider.ts";
import { appLogger } from "../../../core/logger/logger.ts";
import { refusedWriteNoticeProvider } from "../../../core/notification/refused_write_notice.ts";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { asyncData, requireValue } from "../../../core/state/async_value.ts";
import { AsyncNotifier } from "../../../core/state/notifier.ts";
import { asyncNotifierProvider } from "../../../core/state/provider.ts";
import { TaskQueue } from "../../../core/utils/async/task_queue.ts";
import { RouteRuleSchema, type Rule } from "../../../korvanecore/generated/config/route_rule_pb.ts";
import { optionTable } from "../../settings/data/option_table.ts";
import { BuiltinRule, withBuiltinRules } from "../model/builtin_rule.ts";
import { RulesUnreadableFailure } from "../model/rules_unreadable_failure.ts";

const logger = appLogger("RulesNotifier");

/**
 * The routing rules in their order; each is known by its place, which is also its `listOrder`. A change shows at once
 * and answers whether it was stored; one that the device refuses is taken back, and the user is told.
 */
export class RulesNotifier extends AsyncNotifier<readonly Rule[]> {
  /** Until then the list is the default one. */
  #isStored = false;
  readonly #changes = new TaskQueue();

  async build(): Promise<readonly Rule[]> {
    const { files } = this.ref.watch(platformProvider);
    this.ref.listen(optionTable.region, () => this.#followRegion());
    try {
      this.#isStored = (await files.info(this.#path)) !== null;
      if (!this.#isStored) return this.#complete([]);
      const { rules } = fromBinary(RouteRuleSchema, await files.read(this.#path));
      // Every stored list has the built-in rules. Taken for an empty list, a damaged file would be written over.
      if (rules.length === 0) throw new Error("the rule file holds no rules");
      return this.#complete(rules);
    } catch (error) {
      logger.warning("error reading the rule file", error);
      throw new RulesUnreadableFailure();
    }
  }

  /** Puts a new rule first, where it decides before all others. */
  addRule(rule: Rule): Promise<boolean> {
    return this.#change((rules) => [{ ...rule, enabled: true }, ...rules]);
  }

  /** Takes the place of the rule with the same `listOrder`, if there is one. */
  updateRule(rule: Rule): Promise<boolean> {
    const { listOrder = -1 } = rule;
    return this.#change((rules) => (rules[listOrder] ? rules.with(listOrder, rule) : rules));
  }

  /**
   * Puts a copy, which is off, behind the rule, and answers its place; none when it wasn't stored. The name is for
   * copies of built-in rules.
   */
  async duplicateRule(listOrder: number, name?: string): Promise<number | null> {
    let place = listOrder;
    const isStored = await this.#change((rules) => {
      const rule = rules[listOrder];
      if (!rule) return rules;
      place++;
      const builtin = BuiltinRule.of(rule);
      const copy = { ...rule, name: builtin ? (name ?? builtin) : `${rule.name ?? ""} (2)`, enabled: false };
      return rules.toSpliced(place, 0, copy);
    });
    return isStored ? place : null;
  }

  updateEnabled(enabled: boolean, listOrder: number): Promise<boolean> {
    return this.#change((rules) => rules.with(listOrder, { ...(rules[listOrder] as Rule), enabled }));
  }

  deleteRule(listOrder: number): Promise<boolean> {
    return this.#change((rules) => rules.filter((rule) => rule.listOrder !== listOrder));
  }

  /** `newIndex` is the place in the list without the moved rule. */
  reorder(oldIndex: number, newIndex: number): Promise<boolean> {
    return this.#change((rules) =>
      rules.toSpliced(oldIndex, 1).toSpliced(newIndex, 0, ...rules.slice(oldIndex, oldIndex + 1)),
    );
  }

  /** Puts an imported list in the place of this one, which may be unreadable. Fails when it can't be stored. */
  replaceRules(rules: readonly Rule[]): Promise<void> {
    return this.#enqueue(async () => {
      const next = this.#complete(rules);
      await this.#write(next);
      this.state = asyncData(next);
    });
  }

  /** The built-in rules alone; also helps when the file can't be read. */
  resetRules(): Promise<boolean> {
    return this.#enqueue(() =>
      this.#attempt(async () => {
        await this.#files.remove(this.#path);
        this.#isStored = false;
        this.state = asyncData(this.#complete([]));
      }),
    );
  }

  #change(change: (rules: readonly Rule[]) => readonly Rule[]): Promise<boolean> {
    return this.#enqueue(async () => {
      const before = await this.future;
      const changed = change(before);
      if (changed === before) return true;
      const next = numbered(changed);
      this.state = asyncData(next);
      const isStored = await this.#attempt(() => this.#write(next));
      if (!isStored) this.state = asyncData(before);
      return isStored;
    });
  }

  /** The list follows even if it can't be stored: the next reading completes the old file in the same way. */
  async #followRegion() {
    if (!("value" in this.state)) return;
    await this.#enqueue(async () => {
      const next = this.#complete(this.#isStored ? requireValue(this.state) : []);
      this.state = asyncData(next);
      await this.#write(next).catch((error) => logger.warning("error storing the rules of the region", error));
    });
  }

  async #write(rules: readonly Rule[]) {
    await this.#files.write(this.#path, toBinary(RouteRuleSchema, create(RouteRuleSchema, { rules: [...rules] })));
    this.#isStored = true;
  }

  #attempt(write: () => Promise<void>): Promise<boolean> {
    return this.ref.read(refusedWriteNoticeProvider).attempt("the rules", write);
  }

  #complete(rules: readonly Rule[]): readonly Rule[] {
    return numbered(withBuiltinRules(rules, this.ref.read(optionTable.region)));
  }

  /** Each change builds on what the last one has stored. The list is held meanwhile: read anew, it would be the old one. */
  async #enqueue<T>(change: () => Promise<T>): Promise<T> {
    const release = this.element.hold();
    try {
      return await this.#changes.run(async () => {
        await this.future.catch(() => {});
        return change();
      });
    } finally {
      release();
    }
  }

  get #files() {
    return this.ref.read(platformProvider).files;
  }

  get #path() {
    return `${requireValue(this.ref.read(appDirectoriesProvider)).baseDir}/route_rule.proto`;
  }
}

export const rulesNotifierProvider = asyncNotifierProvider(() => new RulesNotifier(), { disposeDelay: 0 });

const numbered = (rules: readonly Rule[]) =>
  rules.map((rule, listOrder) => (rule.listOrder === listOrder ? rule : { ...rule, listOrder }));
