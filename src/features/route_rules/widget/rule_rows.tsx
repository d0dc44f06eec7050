import type { ReactNode } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import { useRouter } from "../../../core/router/go_router_notifer.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { Section } from "../../../core/widget/lists/section.tsx";
import { SettingRow } from "../../../core/widget/lists/setting_row.tsx";
import { Network, Outbound, Protocol, type Rule } from "../../../korvanecore/generated/config/route_rule_pb.ts";
import { choiceName } from "../model/choice_name.ts";
import type { RuleEnum } from "../model/rule_enum.ts";
import { type OrderId, ruleNotifierProvider } from "../notifier/rule_notifier.ts";
import { ProxyFilterEditor } from "./proxy_filter_editor.tsx";
import { NotAvailableWarning, OnlyTunModeWarning } from "./rule_warnings.tsx";
import { SettingGenericList } from "./setting_generic_list.tsx";

interface Props {
  orderId: OrderId;
  rule: Rule;
  name: string;
  /** Called in place of every change, for a rule that can't be changed. */
  onLocked?: (() => void) | undefined;
}

/** Everything that a rule consists of. */
export function RuleRows({ orderId, rule, name, onLocked }: Props) {
  const { rule: t } = useTranslations().pages.settings.routing.routeRule;
  const dialogs = useWatch(dialogNotifierProvider);
  const notifier = useWatch(ruleNotifierProvider(orderId).notifier);
  const router = useRouter();
  const outbound = choiceName(Outbound, rule.outbound ?? Outbound.proxy) ?? "proxy";
  const network = choiceName(Network, rule.network ?? Network.all) ?? "all";
  const protocols = rule.protocols.flatMap((protocol) => choiceName(Protocol, protocol) ?? []);

  const editName = async () => {
    const next = await dialogs.showSettingText({ title: t.tileTitle.name, value: name });
    if (next !== undefined) notifier.update("name", next);
  };
  const editOutbound = async () => {
    const next = await dialogs.showSettingRadio<keyof typeof Outbound>({
      title: t.tileTitle.outbound,
      options: namesOf(Outbound),
      selected: outbound,
      defaultOption: "direct",
      labels: t.outbound,
    });
    if (next) notifier.update("outbound", Outbound[next]);
  };
  const editNetwork = async () => {
    const next = await dialogs.showSettingRadio<keyof typeof Network>({
      title: t.tileTitle.network,
      options: namesOf(Network),
      selected: network,
      defaultOption: "all",
      labels: t.network,
    });
    if (next) notifier.update("network", Network[next]);
  };
  const editProtocols = async () => {
    const next = await dialogs.showSettingCheckbox({
      title: t.tileTitle.protocol,
      options: namesOf(Protocol),
      ticked: protocols,
      labels: t.protocol,
    });
    if (next)
      notifier.update(
        "protocols",
        next.map((protocol) => Protocol[protocol]),
      );
  };

  const list = (ruleEnum: RuleEnum, warning?: ReactNode) => {
    const place = { orderId: `${orderId ?? "new"}` };
    const edit = () =>
      ruleEnum === "packageName" ? router.go("packageNames", place) : router.go("genericList", { ...place, ruleEnum });
    return <SettingGenericList {...{ rule, ruleEnum, warning }} onEdit={onLocked ? undefined : edit} />;
  };
  return (
    <>
      <Section>
        <SettingRow kind="input" title={t.tileTitle.name} value={name} onClick={onLocked ?? editName} />
        <SettingRow
          kind="choice"
          title={t.tileTitle.outbound}
          value={t.outbound[outbound]}
          onClick={onLocked ?? editOutbound}
        />
        {outbound === "proxy" && (
          <ProxyFilterEditor
            expression={rule.proxyFilter ?? ""}
            onChange={(expression) => notifier.update("proxyFilter", expression)}
          />
        )}
      </Section>
      <Section>{list("ruleSet")}</Section>
      <OnlyTunModeWarning />
      <Section>
        {list("packageName")}
        {list("processName", <NotAvailableWarning />)}
        {list("processPath", <NotAvailableWarning />)}
      </Section>
      <Section>
        <SettingRow
          kind="choice"
          title={t.tileTitle.network}
          value={t.network[network]}
          onClick={onLocked ?? editNetwork}
        />
        {list("portRange")}
        {list("sourcePortRange")}
        <SettingRow
          kind="choice"
          title={t.tileTitle.protocol}
          value={protocols.map((protocol) => t.protocol[protocol]).join(", ") || t.protocol[""]}
          onClick={onLocked ?? editProtocols}
        />
      </Section>
      <Section>
        {list("ipCidr")}
        {list("sourceIpCidr")}
      </Section>
      <Section>
        {list("domain")}
        {list("domainSuffix")}
        {list("domainKeyword")}
        {list("domainRegex")}
      </Section>
    </>
  );
}

const namesOf = <Name extends string>(choices: Readonly<Record<Name, number>>) => Object.keys(choices) as Name[];
