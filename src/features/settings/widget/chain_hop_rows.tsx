import { useTranslations } from "../../../core/localization/use_translations.ts";
import { ErrorPresenter } from "../../../core/model/error_presenter.ts";
import { useWatch } from "../../../core/state/react.tsx";
import type { ChainType } from "../../../singbox/model/chain_type.ts";
import { PsiphonProtocol } from "../../../singbox/model/psiphon_protocol.ts";
import { PsiphonRegion } from "../../../singbox/model/psiphon_region.ts";
import { WarpTunnel } from "../../../singbox/model/warp_tunnel.ts";
import { chainProfileNotifierProvider, chainProfileOptions } from "../../chain/notifier/chain_profile_notifier.ts";
import { useChainHop } from "../../chain/widget/use_chain_hop.ts";
import { ChoicePreferenceWidget } from "../../common/widget/choice_preference_widget.tsx";
import { profilesNotifierProvider } from "../../profile/notifier/profiles_notifier.ts";
import { ConfigOptions } from "../data/config_options.ts";

const tunnels = Object.keys(WarpTunnel.names) as WarpTunnel[];

/** The options of the engine that a hop runs on. */
export function ChainHopRows({ type }: { type: ChainType }) {
  const t = useTranslations();
  const { warp, psiphon } = t.pages.settings.chain;
  const { mode } = useChainHop(type);
  switch (mode) {
    case "warp":
      return (
        <ChoicePreferenceWidget
          title={warp.tunnel}
          preference={ConfigOptions[`${type}WarpTunnel`]}
          choices={tunnels}
          present={(tunnel) => WarpTunnel.present(tunnel, t)}
        />
      );
    case "psiphon":
      return (
        <>
          <ChoicePreferenceWidget
            title={psiphon.selectServerRegion}
            preference={ConfigOptions[`${type}PsiphonRegion`]}
            choices={PsiphonRegion.values}
            present={(region) => PsiphonRegion.present(region, t)}
            showFlag
          />
          <ChoicePreferenceWidget
            title={psiphon.protocolMode}
            preference={ConfigOptions[`${type}PsiphonProtocol`]}
            choices={PsiphonProtocol.values}
            present={(protocol) => PsiphonProtocol.present(protocol, t)}
          />
        </>
      );
    case "profile":
      return <ProfileRow type={type} />;
  }
}

function ProfileRow({ type }: { type: ChainType }) {
  const t = useTranslations();
  const { value: profile, kind, error } = useWatch(chainProfileNotifierProvider(type));
  const profiles = useWatch(profilesNotifierProvider, ({ value }) => value ?? []);
  return (
    <ChoicePreferenceWidget
      title={t.pages.settings.chain.profile.selectProfile}
      subtitle={kind === "error" ? ErrorPresenter.presentShortError(t, error) : undefined}
      preference={chainProfileOptions[type]}
      selected={profile?.id ?? null}
      choices={profiles.map(({ id }) => id)}
      present={(id) => profiles.find((profile) => profile.id === id)?.name ?? ""}
    />
  );
}
