/*
 * Decides where traffic goes: general options first, then routing by app, then the user's own
 * rules. Option rows write straight to their preferences, except that turning IPv6 on first has to
 * be confirmed. The rules come from an asynchronous provider, so their part of the page has a
 * loading, a failed and a loaded form. A link can open the page with rules attached; these are
 * handed to the rules exchange after being taken out of the location.
 */
import AddIcon from "@mui/icons-material/AddRounded";
import HelpIcon from "@mui/icons-material/HelpOutlineRounded";
import LanguageIcon from "@mui/icons-material/LanguageRounded";
import LinkIcon from "@mui/icons-material/LinkRounded";
import PlaceIcon from "@mui/icons-material/PlaceOutlined";
import SpeedIcon from "@mui/icons-material/SpeedRounded";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import IconButton from "@mui/material/IconButton";
import Tooltip from "@mui/material/Tooltip";
import Typography from "@mui/material/Typography";
import { useEffect } from "react";
import { regions } from "../../../core/localization/region.ts";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { ErrorPresenter } from "../../../core/model/error_presenter.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import { useRouter } from "../../../core/router/go_router_notifer.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { Section } from "../../../core/widget/lists/section.tsx";
import { PageScaffold } from "../../../core/widget/page_scaffold.tsx";
import { IPv6Mode } from "../../../singbox/model/ipv6_mode.ts";
import { AppBasedRoutingSection } from "../../app_based_routing/widget/app_based_routing_section.tsx";
import { ChoicePreferenceWidget } from "../../common/widget/choice_preference_widget.tsx";
import { InputPreferenceWidget } from "../../common/widget/input_preference_widget.tsx";
import { SwitchPreferenceWidget } from "../../common/widget/switch_preference_widget.tsx";
import { rulesNotifierProvider } from "../../route_rules/data/rules_notifier.ts";
import { rulesExchangeProvider } from "../../route_rules/notifier/rules_exchange.ts";
import { RulesList } from "../../route_rules/widget/rules_list.tsx";
import { RulesMenu } from "../../route_rules/widget/rules_menu.tsx";
import { ConfigOptions } from "../data/config_options.ts";

/** Which way traffic goes. `routeRule` comes with a link that brings rules along. */
export default function RoutingOptionsPage({ routeRule }: { routeRule?: string }) {
  const { routing } = useTranslations().pages.settings;
  // Called before the markup and on each render, with or without a link, as hooks have to be. The
  // check for a missing rule is made inside the effect.
  useOfferedRules(routeRule);
  return (
    <PageScaffold title={routing.title} actions={<RulesMenu />}>
      <Section>
        <GeneralRows />
      </Section>
      <Box sx={{ pt: 2 }}>
        <AppBasedRoutingSection />
      </Box>
      <Box sx={{ pt: 3 }}>
        <Rules />
      </Box>
    </PageScaffold>
  );
}

function GeneralRows() {
  const t = useTranslations();
  const { routing } = t.pages.settings;
  const dialogs = useWatch(dialogNotifierProvider);
  const ipv6Mode = useWatch(ConfigOptions.ipv6Mode);
  const ipv6 = useWatch(ConfigOptions.ipv6Mode.notifier);
  // Taken from the watched mode, so it describes the state before a change. It decides whether a
  // change needs confirming and whether the help button is offered.
  const isIpv6Off = ipv6Mode === "ipv4Only";
  // Passed as onChanged, which leaves the storing to this function. When the user declines,
  // nothing is written and the row goes on showing the old mode.
  const changeIpv6 = async (mode: IPv6Mode) => {
    const question = {
      title: routing.ipv6RouteTurnOnTitle,
      message: routing.ipv6RouteHelp,
      positiveBtnTxt: routing.ipv6RouteTurnOn,
    };
    // True just for the step from off to on. Going from "ipv4Only" to "preferIPv6" asks first;
    // moving between two modes that both allow IPv6, or back to "ipv4Only", does not.
    const isTurnedOn = isIpv6Off && mode !== "ipv4Only";
    // The order of the two conditions matters: the dialog is opened by evaluating the right-hand
    // side, so a change that needs no question stores at once without showing one.
    if (!isTurnedOn || (await dialogs.showConfirmation(question))) await ipv6.update(mode);
  };
  return (
    <>
      <ChoicePreferenceWidget
        icon={<PlaceIcon />}
        title={routing.region}
        preference={ConfigOptions.region}
        choices={regions}
        present={(region) => routing.regions[region]}
        showFlag
      />
      <InputPreferenceWidget
        icon={<LinkIcon />}
        title={routing.githubProxy}
        preference={ConfigOptions.githubProxy}
        present={(address) => address || routing.githubProxyNone}
      />
      <ChoicePreferenceWidget
        icon={<LanguageIcon />}
        title={routing.ipv6Route}
        subtitle={IPv6Mode.describe(ipv6Mode, t)}
        preference={ConfigOptions.ipv6Mode}
        choices={Object.keys(IPv6Mode.names) as IPv6Mode[]}
        present={(mode) => IPv6Mode.present(mode, t)}
        onChanged={changeIpv6}
        buttons={
          isIpv6Off ? [<HelpButton key="help" title={routing.ipv6RouteHelpTitle} text={routing.ipv6RouteHelp} />] : []
        }
      />
      <SwitchPreferenceWidget
        icon={<SpeedIcon />}
        title={routing.blockQuic}
        subtitle={routing.blockQuicHint}
        preference={ConfigOptions.blockQuic}
        buttons={[<HelpButton key="help" title={routing.blockQuic} text={routing.blockQuicHelp} />]}
      />
    </>
  );
}

/**
 * Puts a longer explanation behind an icon, for rows whose subtitle has no room for it. The title
 * serves as both tooltip and dialog heading. The callers give it a key because they pass it inside
 * an array.
 */
function HelpButton({ title, text }: { title: string; text: string }) {
  const dialogs = useWatch(dialogNotifierProvider);
  return (
    <Tooltip title={title}>
      <IconButton onClick={() => dialogs.showCustomAlertFromErr({ type: title, message: text })}>
        <HelpIcon />
      </IconButton>
    </Tooltip>
  );
}

function Rules() {
  const t = useTranslations();
  const { routeRule } = t.pages.settings.routing;
  const router = useRouter();
  // Value and error are read side by side, and the order of the checks below gives the value
  // precedence: rules that are at hand stay visible even if an error is reported along with them.
  const { value: rules, error } = useWatch(rulesNotifierProvider);
  const notifier = useWatch(rulesNotifierProvider.notifier);
  // An empty list is truthy too, so a user without rules still gets the button to add the first
  // one. It opens the rule page with "new" in place of an order number.
  if (rules) {
    return (
      <>
        <Button
          variant="tonal"
          startIcon={<AddIcon />}
          onClick={() => router.go("rule", { orderId: "new" })}
          sx={{ mb: 1.5 }}
        >
          {routeRule.add}
        </Button>
        <RulesList rules={rules} />
      </>
    );
  }
  // Neither rules nor an error means that loading has not finished, and nothing is drawn until
  // then. With an error, the user sees a short message and a button that resets the rules, so
  // unreadable rules do not leave this part of the page without a way on.
  if (error === undefined) return null;
  return (
    <Box sx={{ display: "grid", justifyItems: "start", gap: 1, px: 2 }}>
      <Typography color="error">{ErrorPresenter.presentShortError(t, error)}</Typography>
      <Button onClick={() => notifier.resetRules()}>{routeRule.options.reset}</Button>
    </Box>
  );
}

/** Asks each time a link is opened. Its rules leave the location, where the same link would else change nothing. */
function useOfferedRules(routeRule: string | undefined) {
  const exchange = useWatch(rulesExchangeProvider);
  const router = useRouter();
  useEffect(() => {
    // This also ends the second run of the effect, which follows when the navigation below has
    // removed the rule from the location. An empty string counts as no rule.
    if (!routeRule) return;
    // Navigating first does not lose the rules, as this run of the effect still holds the text it
    // was started with and passes that on to the import.
    router.go("routingOptions");
    void exchange.importRulesFromDeepLink(routeRule);
  }, [routeRule, exchange, router]);
}
