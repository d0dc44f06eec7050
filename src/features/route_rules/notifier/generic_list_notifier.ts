/*
 * Presents one list field of the edited rule as a notifier of its own. It keeps no separate draft:
 * the state is taken from the rule's notifier, and a change hands the whole new list back to it.
 * When that reaches storage is decided there.
 */
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import { Notifier } from "../../../core/state/notifier.ts";
import { family, notifierProvider } from "../../../core/state/provider.ts";
import { RuleEnum } from "../model/rule_enum.ts";
import { type OrderId, ruleNotifierProvider } from "./rule_notifier.ts";

interface Key {
  readonly orderId: OrderId;
  readonly ruleEnum: RuleEnum;
}

/** One list of the rule that is being edited. */
export class GenericListNotifier extends Notifier<readonly string[]> {
  readonly #key: Key;

  constructor(key: Key) {
    super();
    this.#key = key;
  }

  build(): readonly string[] {
    const field = RuleEnum.fieldOf(this.#key.ruleEnum);
    return this.ref.watch(ruleNotifierProvider(this.#key.orderId), ({ value }) => value?.[field]) ?? [];
  }

  add(value: string): void {
    if (this.#isNew(value)) this.#save([...this.state, value]);
  }

  update(index: number, value: string): void {
    // An entry confirmed without a change ends here, before it could be reported as a duplicate of
    // itself.
    if (value !== this.state[index] && this.#isNew(value)) this.#save(this.state.with(index, value));
  }

  remove(index: number): void {
    this.#save(this.state.toSpliced(index, 1));
  }

  /** Adds the value, or removes it wherever it is. */
  toggle(value: string): void {
    const others = this.state.filter((other) => other !== value);
    // In `[a, b]`, toggling `b` leaves `[a]`. Toggling `c` filters nothing out, so the lengths are
    // equal and `c` is appended.
    this.#save(others.length < this.state.length ? others : [...others, value]);
  }

  reset(): void {
    this.#save([]);
  }

  #isNew(value: string): boolean {
    const isNew = !this.state.includes(value);
    if (!isNew) this.ref.read(inAppNotificationControllerProvider).showErrorToast("Value is exist");
    return isNew;
  }

  #save(values: readonly string[]) {
    const { orderId, ruleEnum } = this.#key;
    // Copied because the state is a readonly array, while the rule's field is a mutable one.
    this.ref.read(ruleNotifierProvider(orderId).notifier).update(RuleEnum.fieldOf(ruleEnum), [...values]);
  }
}

export const genericListNotifierProvider = family((key: Key) =>
  notifierProvider(() => new GenericListNotifier(key), { disposeDelay: 0 }),
);
