import DnsIcon from "@mui/icons-material/DnsRounded";
import OtherIcon from "@mui/icons-material/HelpOutlineRounded";
import HomeIcon from "@mui/icons-material/HomeRounded";
import PlaceIcon from "@mui/icons-material/PlaceRounded";
import GlobeIcon from "@mui/icons-material/PublicRounded";
import ShieldIcon from "@mui/icons-material/ShieldRounded";
import Box from "@mui/material/Box";
import Tooltip from "@mui/material/Tooltip";
import Typography from "@mui/material/Typography";
import { Fragment, type ReactNode } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { tint } from "../../../core/theme/css_colors.ts";
import { CountryFlag } from "../../../core/widget/country_flag.tsx";
import { useCopyAndTell } from "../../common/widget/use_copy_and_tell.ts";
import { IPText } from "../../proxy/widget/ip_text.tsx";
import { type AddressKind, verdictOfKind } from "../model/address_kind.ts";
import type { IpGeo } from "../model/ip_geo.ts";
import { leakColor } from "./leak_color.ts";
import { useCountryName } from "./use_country_name.ts";

interface Props {
  label: string;
  geo: IpGeo | null;
  kind?: AddressKind | undefined;
  /** In place of an address that isn't known. */
  missing?: string;
  showOrganisation?: boolean;
  showDetails?: boolean;
}

/** An address that a test saw, whose it is and where. */
export function AddressTile({ label, geo, kind, missing, showOrganisation, showDetails }: Props) {
  const { copied, identity } = useTranslations().pages.leakTest;
  const copy = useCopyAndTell(copied);
  return (
    <Box sx={{ display: "flex", alignItems: "start", gap: 1.5 }}>
      <Flag country={geo?.country ?? ""} />
      <Box sx={{ display: "flex", flexWrap: "wrap", alignItems: "center", gap: 1, flexGrow: 1, minWidth: 0 }}>
        <Box sx={{ flex: "1 1 160px", minWidth: 0, overflowWrap: "anywhere" }}>
          <Typography variant="labelMedium" color="textSecondary" component="div">
            {label}
          </Typography>
          <Typography variant="bodyMedium" component="div">
            {geo ? <IPText address={geo.ip} onLongPress={() => copy(geo.ip)} /> : (missing ?? identity.notFound)}
          </Typography>
          {showOrganisation && geo && <Detail parts={[geo.org]} />}
          {showDetails && geo && <GeoDetails geo={geo} />}
        </Box>
        {kind && <KindChip kind={kind} />}
      </Box>
    </Box>
  );
}

export function Flag({ country, size = 32 }: { country: string; size?: number }) {
  const nameCountry = useCountryName();
  if (!country) return <GlobeIcon aria-hidden color="action" sx={{ flex: "none", fontSize: size }} />;
  return (
    <Tooltip title={nameCountry(country)}>
      <Box role="img" sx={{ display: "flex", flex: "none" }}>
        <CountryFlag country={country} size={size} radius={size / 2} />
      </Box>
    </Tooltip>
  );
}

function GeoDetails({ geo }: { geo: IpGeo }) {
  const { details } = useTranslations().pages.leakTest;
  const nameCountry = useCountryName();
  const { asn, asNetwork, city, regionName, country, timeZone, registeredCountry } = geo;
  const network = [asn ? `AS${asn}` : "", asNetwork];
  const place = [...new Set([city, regionName, country && nameCountry(country)])];
  return (
    <>
      <Detail label={details.network} parts={network} separator=" · " />
      <Detail label={details.place} parts={place} separator=", " />
      <Detail label={details.timeZone} parts={[timeZone]} />
      {registeredCountry && registeredCountry !== country && (
        <Detail parts={[details.registered({ country: nameCountry(registeredCountry) })]} />
      )}
    </>
  );
}

interface DetailProps {
  label?: string;
  /** Each in its own direction; empty ones are left out. */
  parts: readonly string[];
  separator?: string;
}

function Detail({ label, parts, separator }: DetailProps) {
  const known = parts.filter(Boolean);
  if (known.length === 0) return null;
  return (
    <Typography variant="bodySmall" color="textSecondary" component="div">
      {label && `${label}: `}
      {known.map((part, i) => (
        <Fragment key={part}>
          {i > 0 && separator}
          <bdi>{part}</bdi>
        </Fragment>
      ))}
    </Typography>
  );
}

const icons: Readonly<Record<AddressKind, ReactNode>> = {
  proxy: <ShieldIcon />,
  publicDns: <GlobeIcon />,
  configuredDns: <DnsIcon />,
  yours: <HomeIcon />,
  yourCountry: <PlaceIcon />,
  other: <OtherIcon />,
};

function KindChip({ kind }: { kind: AddressKind }) {
  const names = useTranslations().pages.leakTest.kind;
  const tone = leakColor[verdictOfKind[kind]];
  return (
    <Box sx={{ ...chip, color: tone, bgcolor: tint(tone, 14) }}>
      {icons[kind]}
      {names[kind]}
    </Box>
  );
}

const chip = {
  display: "flex",
  alignItems: "center",
  gap: 0.5,
  py: 0.5,
  pl: 1,
  pr: 1.25,
  borderRadius: 5,
  typography: "labelMedium",
  "& svg": { fontSize: 14 },
};
