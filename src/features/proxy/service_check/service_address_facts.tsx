/*
 * Lists what is known of an address as rows with an icon, then as pills for what it is or isn't,
 * then as a risk meter. A row whose value is an empty string is left out, so missing facts leave
 * no gap. Pills and meter depend on a source that tells enough to judge; the name of the source
 * stands at the end in either case.
 */
import ClockIcon from "@mui/icons-material/AccessTimeRounded";
import ProviderIcon from "@mui/icons-material/BusinessRounded";
import YesIcon from "@mui/icons-material/CheckRounded";
import NoIcon from "@mui/icons-material/CloseRounded";
import HomeIcon from "@mui/icons-material/HomeOutlined";
import NetworkIcon from "@mui/icons-material/HubOutlined";
import PlaceIcon from "@mui/icons-material/PlaceOutlined";
import Box from "@mui/material/Box";
import Typography from "@mui/material/Typography";
import type { ReactNode } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { StatusPill } from "../../../core/widget/status_pill.tsx";
import type { ServiceCheckAddress } from "../../../korvanecore/generated/kcore/service_check_pb.ts";
import { TipRow } from "../../common/widget/tip_row.tsx";
import { RiskMeter } from "./risk_meter.tsx";
import { addressKinds, ServiceCheckAddressKinds } from "./service_check_address_kinds.ts";

/**
 * The same judgement that colours the cards, so that a pill can't disagree with the frame around
 * it.
 */
const { flagged, detailed, network, tone } = ServiceCheckAddressKinds;

/** Whose the address is, and what sites may hold against it. */
export function ServiceAddressFacts({ address }: { address: ServiceCheckAddress }) {
  const t = useTranslations().dialogs.serviceCheck.address;
  const { isp, org, timezone, latitude, longitude, riskScore, source } = address;
  // Each entry holds an icon, a label and a value, and an empty value is the sign to skip it. The
  // provider is skipped when it equals the organisation, which the network row already names.
  // Coordinates count as unknown when both are 0; a place on the equator, such as 0 and 32.5, is
  // still shown.
  const facts: readonly (readonly [ReactNode, string, string])[] = [
    [<NetworkIcon key="network" />, t.network, network(address)],
    [<ProviderIcon key="isp" />, t.isp, isp === org ? "" : isp],
    [<ClockIcon key="zone" />, t.timeZone, timezone],
    [<PlaceIcon key="place" />, t.coordinates, latitude || longitude ? degrees(latitude, longitude) : ""],
  ];
  // The residential pill is derived, as no flag of its own exists for it: it shows when the
  // address is neither flagged nor mobile. The other kinds are shown either way, with a tick or a
  // cross. Mobile keeps the primary colour when ticked, because it isn't held against an address.
  return (
    <Box sx={{ display: "grid", gap: 1.5, pt: 2 }}>
      {facts.map(
        ([icon, label, value]) =>
          value && (
            <TipRow key={label} icon={icon} label={label}>
              {value}
            </TipRow>
          ),
      )}
      {detailed(address) && (
        <>
          <Box sx={{ display: "flex", flexWrap: "wrap", gap: 0.75 }}>
            {!flagged(address) && !address.mobile && (
              <StatusPill tone={tone(address)} icon={<HomeIcon />}>
                {t.kinds.residential}
              </StatusPill>
            )}
            {addressKinds.map((kind) =>
              address[kind] ? (
                <StatusPill key={kind} tone={kind === "mobile" ? "primary" : tone(address)} icon={<YesIcon />}>
                  {t.kinds[kind]}
                </StatusPill>
              ) : (
                <StatusPill key={kind} tone="neutral" icon={<NoIcon />}>
                  {t.kinds[kind]}
                </StatusPill>
              ),
            )}
          </Box>
          <RiskMeter score={riskScore} />
        </>
      )}
      <Typography variant="labelSmall" color="textSecondary">
        {t.source({ source })}
      </Typography>
    </Box>
  );
}

/**
 * Four decimals even for round numbers, to keep the look even: 52.52 and 13.405 give "52.5200,
 * 13.4050".
 */
const degrees = (latitude: number, longitude: number) => `${latitude.toFixed(4)}, ${longitude.toFixed(4)}`;
