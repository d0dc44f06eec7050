import { create } from "@bufbuild/protobuf";
import { readTranslations } from "../../../core/localization/translations_provider.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import { goRouterNotiferProvider, type RouterState, shownPage } from "../../../core/router/go_router_notifer.ts";
import { asyncData, requireValue } from "../../../core/state/async_value.ts";
import { AsyncNotifier } from "../../../core/state/notifier.ts";
import { asyncNotifierProvider, family, provider } from "../../../core/state/provider.ts";
import { sameValue } from "../../../core/utils/same_value.ts";
import { secureRandomBelow } from "../../../core/utils/secure_random.ts";
import { Network, Outbound, type Rule, RuleSchema } from "../../../korvanecore/generated/config/route_rule_pb.ts";
import { rulesNotifierProvider } from "../data/rules_notifier.ts";

/** The place of a rule in the list; none for a new one. */
export type OrderId = number | null;

/** As it stands in the address of the rule's page. */
export const parseOrderId = (text: string): OrderId => (/^\d+$/.test(text) ? Number(text) : null);

/** The rule that is being edited. It is stored when the user says so, and when they leave its page. */
export class RuleNotifier extends AsyncNotifier<Rule> {
  readonly #orderId: OrderId;

  constructor(orderId: OrderId) {
    super();
    this.#orderId = orderId;
  }

  async build(): Promise<Rule> {
    const orderId = this.#orderId;
    if (orderId === null) {
      const { title } = readTranslations(this.ref).pages.settings.routing.routeRule.rule;
      const name = `${title} ${1000 + secureRandomBelow(9000)}`;
      return create(RuleSchema, { name, outbound: Outbound.direct, network: Network.all });
    }
    this.ref.listen(goRouterNotiferProvider, (before) => {
      if (before && isOpen(before, orderId)) this.#saveLeft();
    });
    this.ref.listen(rulesNotifierProvider, () => {}); // to be compared with when the page is left
    const rule = (await this.ref.read(rulesNotifierProvider.future))[orderId];
    if (!rule) throw new Error(`there is no rule [${orderId}]`);
    return rule;
  }

  update<Field extends keyof Rule>(field: Field, value: Rule[Field]): void {
    this.state = asyncData({ ...requireValue(this.state), [field]: value });
    this.#saveLeft(); // a dialog stays open when a link from outside leads to another page
  }

  /** Whether it was stored. */
  save(): Promise<boolean> {
    const rules = this.ref.read(rulesNotifierProvider.notifier);
    const rule = requireValue(this.state);
    return this.#orderId === null ? rules.addRule(rule) : rules.updateRule(rule);
  }

  async #saveLeft() {
    const orderId = this.#orderId;
    if (orderId === null || isOpen(this.ref.read(goRouterNotiferProvider), orderId)) return;
    if (!this.ref.read(isRuleEditedProvider(orderId))) return;
    const toasts = this.ref.read(inAppNotificationControllerProvider);
    const t = readTranslations(this.ref);
    if (await this.save()) toasts.showSuccessToast(t.common.msg.autoSave.success);
  }
}

export const ruleNotifierProvider = family((orderId: OrderId) =>
  asyncNotifierProvider(() => new RuleNotifier(orderId), { disposeDelay: 0 }),
);

/** Whether there is something to save. */
export const isRuleEditedProvider = family((orderId: OrderId) =>
  provider(
    (ref) => {
      if (orderId === null) return true;
      const { value: edited } = ref.watch(ruleNotifierProvider(orderId));
      const stored = ref.watch(rulesNotifierProvider, ({ value }) => value?.[orderId]);
      return edited !== undefined && !sameValue(edited, stored);
    },
    { disposeDelay: 0 },
  ),
);

/** Whether the user is on the rule's page, or on one that belongs to it. */
const isOpen = (state: RouterState, orderId: number) => shownPage(state)?.parameters.orderId === String(orderId);
