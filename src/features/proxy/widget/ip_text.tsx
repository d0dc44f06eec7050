import Box from "@mui/material/Box";
import ButtonBase from "@mui/material/ButtonBase";
import { useState } from "react";
import { hapticServiceProvider } from "../../../core/haptic/haptic_service.ts";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { useContainer } from "../../../core/state/react.tsx";
import { obscureIp } from "../../../core/utils/addresses/obscure_ip.ts";
import { longPress } from "../../../core/widget/focus/long_press.ts";
import { AnimatedSwitch } from "../../../core/widget/motion/animated_switch.tsx";

interface Props {
  address: string;
  onLongPress?: (() => void) | undefined;
}

/** An exit address, of which a tap shows the middle, too: others may see the screen. */
export function IPText({ address, onLongPress }: Props) {
  const { common, pages } = useTranslations();
  const app = useContainer();
  const [isRevealed, setRevealed] = useState(false);
  const toggle = () => {
    if (!isRevealed) void app.read(hapticServiceProvider).mediumImpact();
    setRevealed(!isRevealed);
  };
  return (
    <ButtonBase
      aria-label={`${pages.proxies.ipInfo.address}: ${isRevealed ? address : common.hidden}`}
      onClick={toggle}
      {...longPress(onLongPress)}
      sx={{ minWidth: 0, m: -0.5, p: 0.5, borderRadius: 2, font: "inherit" }}
    >
      <AnimatedSwitch id={String(isRevealed)} duration={200}>
        <Box component="span" dir="ltr" sx={{ display: "block", overflow: "hidden", textOverflow: "ellipsis" }}>
          {isRevealed ? address : obscureIp(address)}
        </Box>
      </AnimatedSwitch>
    </ButtonBase>
  );
}
