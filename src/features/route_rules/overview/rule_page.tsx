import CheckIcon from "@mui/icons-material/CheckRounded";
import CopyIcon from "@mui/icons-material/ContentCopyRounded";
import Button from "@mui/material/Button";
import IconButton from "@mui/material/IconButton";
import Tooltip from "@mui/material/Tooltip";
import Typography from "@mui/material/Typography";
import { useState } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { ErrorPresenter } from "../../../core/model/error_presenter.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import { useRouter } from "../../../core/router/go_router_notifer.ts";
import { useContainer, useWatch } from "../../../core/state/react.tsx";
import { PageScaffold } from "../../../core/widget/page_scaffold.tsx";
import type { Rule } from "../../../korvanecore/generated/config/route_rule_pb.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { rulesNotifierProvider } from "../data/rules_notifier.ts";
import { BuiltinRule } from "../model/builtin_rule.ts";
import { isRuleEditedProvider, type OrderId, parseOrderId, ruleNotifierProvider } from "../notifier/rule_notifier.ts";
import { LockedNotice } from "../widget/locked_notice.tsx";
import { RuleRows } from "../widget/rule_rows.tsx";
import { usePageAction } from "../widget/use_page_action.ts";

export default function RulePage(parameters: { orderId: string }) {
  const t = useTranslations();
  const orderId = parseOrderId(parameters.orderId);
  const { value: rule, error } = useWatch(ruleNotifierProvider(orderId));
  const builtin = rule && BuiltinRule.of(rule);
  if (rule && builtin && orderId !== null) return <BuiltinRulePage {...{ orderId, rule, builtin }} />;
  if (rule) return <UserRulePage {...{ orderId, rule }} />;
  return (
    <PageScaffold title={t.pages.settings.routing.routeRule.rule.title}>
      {error !== undefined && <Typography sx={{ px: 2 }}>{ErrorPresenter.presentShortError(t, error)}</Typography>}
    </PageScaffold>
  );
}

function UserRulePage({ orderId, rule }: { orderId: OrderId; rule: Rule }) {
  const { common, pages } = useTranslations();
  const router = useRouter();
  const isEdited = useWatch(isRuleEditedProvider(orderId));
  const notifier = useWatch(ruleNotifierProvider(orderId).notifier);
  const run = usePageAction();
  const save = () =>
    run(
      () => notifier.save(),
      (isStored) => isStored && router.go("routingOptions"),
    );
  return (
    <PageScaffold
      title={pages.settings.routing.routeRule.rule.title}
      actions={
        <Tooltip title={common.save}>
          <span>
            <IconButton edge="end" disabled={!isEdited} onClick={save} aria-label={common.save}>
              <CheckIcon />
            </IconButton>
          </span>
        </Tooltip>
      }
    >
      <RuleRows orderId={orderId} rule={rule} name={rule.name ?? ""} />
    </PageScaffold>
  );
}

/** A built-in rule can only be read, and copied to make something else of it. */
function BuiltinRulePage({ orderId, rule, builtin }: { orderId: number; rule: Rule; builtin: BuiltinRule }) {
  const t = useTranslations();
  const { builtinRules, routeRule } = t.pages.settings.routing;
  const app = useContainer();
  const router = useRouter();
  const [taps, setTaps] = useState(0);
  const name = BuiltinRule.present(builtin, t, useWatch(ConfigOptions.region));
  const run = usePageAction();
  const duplicate = () => run(() => app.read(rulesNotifierProvider.notifier).duplicateRule(orderId, name), openCopy);
  const openCopy = (copy: number | null) => {
    if (copy === null) return;
    app.read(inAppNotificationControllerProvider).showSuccessToast(routeRule.duplicated);
    router.go("rule", { orderId: `${copy}` });
  };
  return (
    <PageScaffold
      title={builtinRules.tag}
      actions={
        <Button startIcon={<CopyIcon />} onClick={duplicate}>
          {routeRule.duplicate}
        </Button>
      }
    >
      <LockedNotice taps={taps} />
      <RuleRows orderId={orderId} rule={rule} name={name} onLocked={() => setTaps(taps + 1)} />
    </PageScaffold>
  );
}
