import { keyframes } from "@emotion/react";
import Box from "@mui/material/Box";
import { useEffect, useState } from "react";
import { useTranslations } from "../../../../core/localization/use_translations.ts";
import { AnimatedSwitch } from "../../../../core/widget/motion/animated_switch.tsx";
import { ShimmerSkeleton } from "../../../../core/widget/motion/skeleton.tsx";
import type { OutboundInfo } from "../../../../korvanecore/generated/kcore/outbounds_pb.ts";
import { OutboundInfoCard } from "../../model/outbound_info_card.ts";
import { IPText } from "../ip_text.tsx";

interface Props {
  /** None while it is not connected. */
  outbound: OutboundInfo | undefined;
  /** Whether this is the address that the internet sees at the end of a chain. */
  isFinal: boolean;
  onLongPress?: () => void;
}

/** The place of an outbound's exit address, which rises in when it is known. */
export function AddressSlot({ outbound, isFinal, onLongPress }: Props) {
  const address = outbound && OutboundInfoCard.hasIp(outbound) ? outbound.ipinfo?.ip : undefined;
  const Address = isFinal ? FinalAddress : IPText;
  return (
    <AnimatedSwitch id={address ? "address" : "awaited"} enter={rise} duration={350} align="center start">
      {address ? <Address address={address} onLongPress={onLongPress} /> : <ShimmerSkeleton width={64} height={10} />}
    </AnimatedSwitch>
  );
}

const rise = keyframes({ from: { opacity: 0, transform: "translateY(60%)" } });

/** Says for a moment what address this is. */
function FinalAddress(props: { address: string; onLongPress?: (() => void) | undefined }) {
  const { finalIp } = useTranslations().pages.settings.chain;
  const [isNamed, setNamed] = useState(true);
  useEffect(() => {
    const timer = setTimeout(() => setNamed(false), 2600);
    return () => clearTimeout(timer);
  }, []);
  return (
    <Box sx={{ color: "success.main" }}>
      <AnimatedSwitch id={String(isNamed)} duration={300} enter={sinkIn} leave={sinkOut} align="center start">
        {isNamed ? finalIp : <IPText {...props} />}
      </AnimatedSwitch>
    </Box>
  );
}

const sinkIn = keyframes({ from: { opacity: 0, transform: "translateY(-40%)" } });
const sinkOut = keyframes({ to: { opacity: 0, transform: "translateY(40%)" } });
