import { create, fromBinary, toBinary } from "@bufbuild/protobuf";
import { appDirectoriesProvider } from "../../../core/directories/app_directories_provider.ts";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { asyncData, requireValue } from "../../../core/state/async_value.ts";
import { AsyncNotifier } from "../../../core/state/notifier.ts";
import { asyncNotifierProvider } from "../../../core/state/provider.ts";
import { TaskQueue } from "../../../core/utils/task_queue.ts";
import { RouteRuleSchema, type Rule } from "../../../korvanecore/generated/config/route_rule_pb.ts";
import { optionTable } from "../../settings/data/option_table.ts";
import { BuiltinRule, withBuiltinRules } from "../model/builtin_rule.ts";

/** The routing rules in their order; each is known by its place, which is also its `listOrder`. */
export class RulesNotifier extends AsyncNotifier<readonly Rule[]> {
  /** Until then the list is the default one. */
  #isStored = false;
  readonly #fileTasks = new TaskQueue();

  async build(): Promise<readonly Rule[]> {
    const { files } = this.ref.watch(platformProvider);
    this.ref.listen(optionTable.region, () => this.#followRegion());
    this.#isStored = (await files.info(this.#path)) !== null;
    if (!this.#isStored) return this.#complete([]);
    const { rules } = fromBinary(RouteRuleSchema, await files.read(this.#path));
    // Every stored list has the built-in rules. Taken for an empty list, a damaged file would be written over.
    if (rules.length === 0) throw new Error("the rule file holds no rules");
    return this.#complete(rules);
  }

  /** Puts a new rule first, where it decides before all others. */
  addRule(rule: Rule): Promise<void> {
    return this.#change((rules) => [{ ...rule, enabled: true }, ...rules]);
  }

  /** Takes the place of the rule with the same `listOrder`, if there is one. */
  updateRule(rule: Rule): Promise<void> {
    const { listOrder = -1 } = rule;
    return this.#change((rules) => (rules[listOrder] ? rules.with(listOrder, rule) : rules));
  }

  /** Puts a copy, which is off, behind the rule, and answers its place. The name is for copies of built-in rules. */
  async duplicateRule(listOrder: number, name?: string): Promise<number> {
    let place = listOrder;
    await this.#change((rules) => {
      const rule = rules[listOrder];
      if (!rule) return rules;
      place++;
      const builtin = BuiltinRule.of(rule);
      const copy = { ...rule, name: builtin ? (name ?? builtin) : `${rule.name} (2)`, enabled: false };
      return rules.toSpliced(place, 0, copy);
    });
    return place;
  }

  updateEnabled(enabled: boolean, listOrder: number): Promise<void> {
    return this.#change((rules) => rules.with(listOrder, { ...(rules[listOrder] as Rule), enabled }));
  }

  deleteRule(listOrder: number): Promise<void> {
    return this.#change((rules) => rules.filter((rule) => rule.listOrder !== listOrder));
  }

  /** `newIndex` is the place in the list without the moved rule. */
  reorder(oldIndex: number, newIndex: number): Promise<void> {
    return this.#change((rules) =>
      rules.toSpliced(oldIndex, 1).toSpliced(newIndex, 0, ...rules.slice(oldIndex, oldIndex + 1)),
    );
  }

  /** Puts an imported list in the place of this one, which may be unreadable. */
  async replaceRules(rules: readonly Rule[]): Promise<void> {
    await this.#whileHeld(async () => {
      await this.future.catch(() => {});
      await this.#store(this.#complete(rules));
    });
  }

  /** The built-in rules alone; also helps when the file can't be read. */
  async resetRules(): Promise<void> {
    await this.#whileHeld(async () => {
      await this.future.catch(() => {});
      await this.#fileTasks.run(() => this.#files.remove(this.#path));
      this.#isStored = false;
      this.state = asyncData(this.#complete([]));
    });
  }

  #change(change: (rules: readonly Rule[]) => readonly Rule[]): Promise<void> {
    return this.#whileHeld(async () => {
      await this.future;
      const rules = requireValue(this.state); // what another change has made of it in the meantime
      const next = change(rules);
      if (next !== rules) await this.#store(next);
    });
  }

  async #store(rules: readonly Rule[]) {
    this.state = asyncData(numbered(rules));
    this.#isStored = true;
    const file = toBinary(RouteRuleSchema, create(RouteRuleSchema, { rules: [...requireValue(this.state)] }));
    await this.#fileTasks.run(() => this.#files.write(this.#path, file));
  }

  async #followRegion() {
    if ("value" in this.state) await this.#change((rules) => this.#complete(this.#isStored ? rules : []));
  }

  #complete(rules: readonly Rule[]): readonly Rule[] {
    return numbered(withBuiltinRules(rules, this.ref.read(optionTable.region)));
  }

  /** Read anew before it is stored, the list would be the old one. */
  async #whileHeld(task: () => Promise<void>): Promise<void> {
    const release = this.element.hold();
    try {
      await task();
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
