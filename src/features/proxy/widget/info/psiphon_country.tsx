import PlaceIcon from "@mui/icons-material/PlaceOutlined";
import Box from "@mui/material/Box";
import { useTranslations } from "../../../../core/localization/use_translations.ts";
import { useWatch } from "../../../../core/state/react.tsx";
import type { OutboundInfo } from "../../../../korvanecore/generated/kcore/outbounds_pb.ts";
import { PsiphonRegion } from "../../../../singbox/model/psiphon_region.ts";
import { ChoicePreferenceWidget } from "../../../common/widget/choice_preference_widget.tsx";
import { runningChainModeProvider, runningChainStatusProvider } from "../../../connection/data/running_options.ts";
import { ConfigOptions } from "../../../settings/data/config_options.ts";
import { mainOutboundsNotifierProvider } from "../../notifier/main_outbounds_notifier.ts";

/** Where the chain's Psiphon hop leaves the tunnel; nothing for any other outbound. */
export function PsiphonCountry({ outbound }: { outbound: OutboundInfo }) {
  const t = useTranslations();
  const hopTag = useWatch(mainOutboundsNotifierProvider, ({ value }) => value?.chainHop?.tag);
  const isUnblocker = useWatch(runningChainStatusProvider) === "unblocker";
  const engine = useWatch(runningChainModeProvider);
  if (hopTag !== outbound.tag || engine !== "psiphon") return null;
  return (
    <Box sx={{ mx: -2, "& > *": { borderRadius: 3 } }}>
      <ChoicePreferenceWidget
        icon={<PlaceIcon />}
        title={t.dialogs.proxyInfo.changeCountry}
        pickerTitle={t.pages.settings.chain.psiphon.selectServerRegion}
        preference={isUnblocker ? ConfigOptions.unblockerPsiphonRegion : ConfigOptions.extraSecurityPsiphonRegion}
        choices={PsiphonRegion.values}
        present={(region) => PsiphonRegion.present(region, t)}
        showFlag
      />
    </Box>
  );
}
