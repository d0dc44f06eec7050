import ArrowDropDownIcon from "@mui/icons-material/ArrowDropDownRounded";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import Typography from "@mui/material/Typography";
import { useEffect, useState } from "react";
import type { Translations } from "../../../core/localization/translations.ts";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { useRouter } from "../../../core/router/go_router_notifer.ts";
import { overlaysProvider } from "../../../core/router/overlays.ts";
import { useContainer } from "../../../core/state/react.tsx";
import { useMutation } from "../../../core/utils/async/use_mutation.ts";
import { TapRow } from "../../../core/widget/lists/tap_row.tsx";
import { appSeen } from "../../../core/widget/motion/ambient_motion.ts";
import { AnimatedSwitch } from "../../../core/widget/motion/animated_switch.tsx";
import { SlidingText } from "../../../core/widget/motion/animated_text.tsx";
import { ChainMode } from "../../../singbox/model/chain_mode.ts";
import type { ChainType } from "../../../singbox/model/chain_type.ts";
import { turnOffChain, turnOnChain } from "../notifier/turn_on_chain.ts";
import { ChainModeIcon } from "./chain_mode_icon.tsx";
import { ChainModeMenu } from "./chain_mode_menu.tsx";
import { ChainTypeIcon } from "./chain_type_icon.tsx";
import { useChainHop } from "./use_chain_hop.ts";

/** Turns a hop on and off, tells what it is good for, and lets the user choose its engine. */
export function ChainQuickToggle({ type }: { type: ChainType }) {
  const t = useTranslations();
  const app = useContainer();
  const router = useRouter();
  const { isOn, mode } = useChainHop(type);
  const { start } = useMutation(); // who taps twice is asked once for the terms
  const { quick } = t.pages.settings.chain;
  const { title, subtitle } = quick[type];
  const openOptions = () => {
    app.read(overlaysProvider).closeAll();
    router.go("chainOptions");
  };
  return (
    <TapRow
      label={title}
      isSelected={isOn}
      onTap={() => start(() => (isOn ? turnOffChain(app, type) : turnOnChain(app, type)))}
      sx={row}
    >
      <Box sx={{ scale: "1.15" }}>
        <ChainTypeIcon type={type} mode={mode} isOn={isOn} />
      </Box>
      <Box sx={{ flexGrow: 1, minWidth: 0 }}>
        <Box sx={head}>
          <Typography sx={{ flex: 1, minWidth: "min-content" }}>{title}</Typography>
          <ChainModeMenu
            type={type}
            onConfigure={openOptions}
            builder={(toggle) => (
              <Button
                color="inherit"
                onClick={toggle}
                aria-label={`${title}: ${isOn ? ChainMode.present(mode, t) : quick.off}`}
                aria-haspopup="menu"
                sx={{ pl: 1.25, pr: 0.5, color: isOn ? "onSurface" : "onSurfaceVariant" }}
              >
                <AnimatedSwitch id={isOn ? mode : "off"} align="center end">
                  {isOn ? (
                    <Box sx={{ display: "flex", alignItems: "center", gap: 0.75 }}>
                      <ChainModeIcon mode={mode} size={16} />
                      {ChainMode.present(mode, t)}
                    </Box>
                  ) : (
                    quick.off
                  )}
                </AnimatedSwitch>
                <ArrowDropDownIcon fontSize="small" />
              </Button>
            )}
          />
        </Box>
        {isOn ? <Tips key={mode} tips={tipsOf(type, mode, t)} /> : <Line color="textSecondary">{subtitle}</Line>}
      </Box>
    </TapRow>
  );
}

/** One after the other, while somebody is there to read them. */
function Tips({ tips }: { tips: readonly string[] }) {
  const [index, setIndex] = useState(0);
  useEffect(() => {
    const timer = setInterval(() => appSeen.value && setIndex((index) => index + 1), 5000);
    return () => clearInterval(timer);
  }, []);
  return <Line color="primary">{tips[index % tips.length] ?? ""}</Line>;
}

function Line(text: { color: string; children: string }) {
  return <SlidingText variant="bodySmall" sx={{ whiteSpace: "normal" }} {...text} />;
}

function tipsOf(type: ChainType, mode: ChainMode, t: Translations): readonly string[] {
  const { extraSecurity, unblocker } = t.pages.settings.chain.quick;
  if (type === "unblocker") {
    return [unblocker.mayConnect, unblocker.personalOnly, unblocker.notForPublic, unblocker.slower];
  }
  const { ipBy, notTracked, forPublic, slower } = extraSecurity;
  return [ipBy({ mode: ChainMode.present(mode, t) }), notTracked, forPublic, slower];
}

const row = { gap: 2, minHeight: 72, pt: 0.5, pb: 1.5, pl: 2, pr: 1 };
const head = { display: "flex", flexWrap: "wrap", alignItems: "center", justifyContent: "end", columnGap: 1 };
