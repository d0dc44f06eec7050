import BlockIcon from "@mui/icons-material/BlockRounded";
import ChevronRightIcon from "@mui/icons-material/ChevronRightRounded";
import type { ReactNode } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { useContainer } from "../../../core/state/react.tsx";
import { AdaptiveMenu, type AdaptiveMenuItem } from "../../../core/widget/sheets/adaptive_menu.tsx";
import { ChainMode } from "../../../singbox/model/chain_mode.ts";
import type { ChainType } from "../../../singbox/model/chain_type.ts";
import { turnOffChain, turnOnChain } from "../notifier/turn_on_chain.ts";
import { ChainModeIcon } from "./chain_mode_icon.tsx";
import { useChainHop } from "./use_chain_hop.ts";

interface Props {
  type: ChainType;
  /** Adds an entry that leads to the hop's options. */
  onConfigure?: () => void;
  /** Draws what opens the menu. */
  builder: (toggle: () => void) => ReactNode;
}

/** Turns a hop off, or on with one of the engines. */
export function ChainModeMenu({ type, onConfigure, builder }: Props) {
  const t = useTranslations();
  const app = useContainer();
  const hop = useChainHop(type);
  const engine = (mode: ChainMode): AdaptiveMenuItem => ({
    title: ChainMode.present(mode, t),
    icon: <ChainModeIcon mode={mode} size={20} />,
    isSelected: hop.isOn && hop.mode === mode,
    onTap: () => turnOnChain(app, type, mode),
  });
  const off = {
    title: t.common.disable,
    icon: <BlockIcon fontSize="small" />,
    isSelected: !hop.isOn,
    onTap: () => turnOffChain(app, type),
  };
  const configuration = onConfigure && {
    title: t.common.configuration,
    trailing: <ChevronRightIcon data-directed fontSize="small" />,
    onTap: onConfigure,
  };
  return (
    <AdaptiveMenu
      items={[
        off,
        engine("psiphon"),
        { ...engine("warp"), dividerAfter: !!configuration },
        ...(configuration ? [configuration] : []),
      ]}
      builder={builder}
    />
  );
}
