/*
 * Draws the address in two sizes: a short card that may be tapped, and a full one with a copy
 * button and the table of facts. Both take their frame from the same judgement of the address, so
 * that border and background agree with the pill. The flag and the IP text are shared between them
 * and differ in size only.
 */
import CopyIcon from "@mui/icons-material/ContentCopyRounded";
import UnknownIcon from "@mui/icons-material/HelpOutlineRounded";
import Box from "@mui/material/Box";
import ButtonBase from "@mui/material/ButtonBase";
import IconButton from "@mui/material/IconButton";
import Typography from "@mui/material/Typography";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { color, tint } from "../../../core/theme/css_colors.ts";
import { CountryFlag } from "../../../core/widget/country_flag.tsx";
import { StatusPill } from "../../../core/widget/status_pill.tsx";
import type { ServiceCheckAddress } from "../../../korvanecore/generated/kcore/service_check_pb.ts";
import { useCopyAndTell } from "../../common/widget/use_copy_and_tell.ts";
import { ServiceAddressFacts } from "./service_address_facts.tsx";
import { addressKinds, ServiceCheckAddressKinds } from "./service_check_address_kinds.ts";

/**
 * These can be taken off their object because they call each other by its name and not through
 * "this".
 */
const { detailed, place, tone } = ServiceCheckAddressKinds;

interface Props {
  address: ServiceCheckAddress;
  /**
   * Without it the card is a plain div, so that it takes no focus and shows no ripple where a tap
   * would do nothing.
   */
  onTap?: (() => void) | undefined;
}

/** The address that the services see, in short: often it is why one of them refuses. */
export function ServiceAddressCard({ address, onTap }: Props) {
  const { kinds } = useTranslations().dialogs.serviceCheck.address;
  // The first flag that is set wins, in the order of the list: an address that is both "vpn" and
  // "mobile" is named a VPN. With none set this is undefined, and the pill says residential.
  const kind = addressKinds.find((name) => address[name]);
  // Empty parts are dropped before joining, so that an address without an organisation gives
  // "Berlin, DE" with no separator left hanging.
  const about = [place(address), address.org].filter(Boolean).join(" · ");
  return (
    <Box component={onTap ? ButtonBase : "div"} onClick={onTap} sx={{ ...row, ...frame(address), p: 1.5 }}>
      <Flag country={address.countryCode} size={32} />
      <Box sx={{ flexGrow: 1, minWidth: 0 }}>
        <Box sx={{ display: "flex", flexWrap: "wrap", alignItems: "center", columnGap: 1 }}>
          <Ip variant="titleMedium">{address.ip}</Ip>
          {detailed(address) && <StatusPill tone={tone(address)}>{kinds[kind ?? "residential"]}</StatusPill>}
        </Box>
        <Typography variant="bodySmall" color="textSecondary" component="div">
          <bdi>{about}</bdi>
        </Typography>
      </Box>
    </Box>
  );
}

/** All that is known about it. */
export function FullServiceAddressCard({ address }: { address: ServiceCheckAddress }) {
  const { copy, copied } = useTranslations().dialogs.serviceCheck.address;
  const copyAndTell = useCopyAndTell(copied);
  return (
    <Box sx={{ ...frame(address), p: 2 }}>
      <Box sx={row}>
        <Flag country={address.countryCode} size={40} />
        <Box sx={{ flexGrow: 1, minWidth: 0 }}>
          <Ip variant="headlineSmall">{address.ip}</Ip>
          <Typography variant="bodyMedium" color="textSecondary">
            <bdi>{place(address)}</bdi>
          </Typography>
        </Box>
        <IconButton edge="end" aria-label={copy} onClick={() => copyAndTell(address.ip)}>
          <CopyIcon />
        </IconButton>
      </Box>
      <ServiceAddressFacts address={address} />
    </Box>
  );
}

/**
 * The country code may be empty; the question mark then takes the same size, which keeps the text
 * beside it in line.
 */
const Flag = ({ country, size }: { country: string; size: number }) =>
  country ? <CountryFlag country={country} size={size} /> : <UnknownIcon color="action" sx={{ fontSize: size }} />;

/**
 * The direction is fixed because an address reads from left to right in any language, and it may
 * break anywhere since an IPv6 one can be wider than a phone's card.
 */
const Ip = ({ variant, children }: { variant: "titleMedium" | "headlineSmall"; children: string }) => (
  <Typography variant={variant} component="div" color="textPrimary" data-selectable sx={{ overflowWrap: "anywhere" }}>
    <bdi dir="ltr">{children}</bdi>
  </Typography>
);

/**
 * The full width and the alignment to the start matter when the card is a button, which would
 * otherwise shrink to its content and centre its text.
 */
const row = { display: "flex", alignItems: "center", gap: 1.5, width: "100%", textAlign: "start" } as const;

/**
 * Depends on the address through its tone: green for an unflagged one, amber for a flagged one,
 * and the primary colour where too little is known to judge.
 */
const frame = (address: ServiceCheckAddress) => ({
  borderRadius: 4,
  border: `1px solid ${tint(color[tone(address)], 28)}`,
  background: `linear-gradient(135deg, ${tint(color[tone(address)], 14)}, ${tint(color.surfaceContainer, 40)})`,
});
