import PlaceIcon from "@mui/icons-material/PlaceOutlined";
import PrivacyIcon from "@mui/icons-material/PrivacyTipOutlined";
import RocketIcon from "@mui/icons-material/RocketLaunchRounded";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import CircularProgress from "@mui/material/CircularProgress";
import Typography from "@mui/material/Typography";
import { Fragment, type ReactNode, use } from "react";
import { regions } from "../../../core/localization/region.ts";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { webAddresses } from "../../../core/model/web_addresses.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { useMutation } from "../../../core/utils/async/use_mutation.ts";
import { uriUtilsProvider } from "../../../core/utils/device/uri_utils.ts";
import { GateScaffold } from "../../../core/widget/gate_scaffold.tsx";
import { Section } from "../../../core/widget/lists/section.tsx";
import { OutsideLink } from "../../../core/widget/text/outside_link.tsx";
import { ChoicePreferenceWidget } from "../../common/widget/choice_preference_widget.tsx";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { EnableAnalyticsPrefTile } from "../../settings/widget/enable_analytics_pref_tile.tsx";
import { LocalePrefTile } from "../../settings/widget/locale_pref_tile.tsx";
import { firstRunProvider } from "../notifier/first_run.ts";

export default function IntroPage() {
  const { common, intro, pages } = useTranslations();
  const firstRun = useWatch(firstRunProvider);
  const uris = useWatch(uriUtilsProvider);
  const starting = useMutation();
  use(firstRun.guessed); // else the page would change its language under the user's eyes
  const isStarting = starting.state.kind === "inProgress";
  return (
    <GateScaffold
      title={intro.banner}
      action={
        <Button
          variant="contained"
          size="large"
          startIcon={isStarting ? <CircularProgress size={24} color="inherit" /> : <RocketIcon data-directed />}
          onClick={() => starting.start(() => firstRun.finish())}
        >
          {common.start}
        </Button>
      }
    >
      <Section>
        <LocalePrefTile onPicked={(locale) => firstRun.followLanguage(locale)} />
        <ChoicePreferenceWidget
          icon={<PlaceIcon />}
          title={pages.settings.routing.region}
          preference={ConfigOptions.region}
          choices={regions}
          present={(region) => pages.settings.routing.regions[region]}
          showFlag
          onChanged={(region) => firstRun.chooseRegion(region)}
        />
        <EnableAnalyticsPrefTile />
      </Section>
      <Box sx={{ display: "grid", justifyItems: "center", pt: 2 }}>
        <SmallPrint>{intro.termsAndPolicyCaution({ tap: linkTo(webAddresses.terms) })}</SmallPrint>
        <Button startIcon={<PrivacyIcon />} onClick={() => uris.tryLaunch(webAddresses.privacy)}>
          {pages.about.privacyPolicy}
        </Button>
        <SmallPrint>
          {intro.info({ tap_source: linkTo(webAddresses.source), tap_license: linkTo(webAddresses.license) })}
        </SmallPrint>
      </Box>
    </GateScaffold>
  );
}

const linkTo = (uri: string) => (text: string) => <OutsideLink uri={uri}>{text}</OutsideLink>;

function SmallPrint({ children }: { children: readonly ReactNode[] }) {
  return (
    <Typography variant="bodySmall" color="textSecondary" align="center">
      {children.map((part, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the parts of one text
        <Fragment key={index}>{part}</Fragment>
      ))}
    </Typography>
  );
}
