import GlobeIcon from "@mui/icons-material/PublicRounded";
import ShieldIcon from "@mui/icons-material/ShieldRounded";
import PhoneIcon from "@mui/icons-material/SmartphoneRounded";
import Box from "@mui/material/Box";
import Card from "@mui/material/Card";
import Divider from "@mui/material/Divider";
import Typography from "@mui/material/Typography";
import type { ReactNode } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { color, tint } from "../../../core/theme/css_colors.ts";
import { disc } from "../../../core/theme/disc.ts";
import { IpGeo } from "../model/ip_geo.ts";
import type { LeakTestReport } from "../model/leak_test_report.ts";
import type { LeakVerdict } from "../model/leak_verdict.ts";
import { RegionHints } from "../model/region_hints.ts";
import { AddressTile, Flag } from "./address_tile.tsx";
import { leakColor } from "./leak_color.ts";
import { useCountryName } from "./use_country_name.ts";

/** Who the user seems to be for the sites, and who they are. */
export function IdentityCard({ report, verdict }: { report: LeakTestReport; verdict: LeakVerdict }) {
  const { identity, route } = useTranslations().pages.leakTest;
  const { exit, real, families, hints } = report;
  const tone = leakColor[verdict];
  const country = exit[0]?.country;
  const label = (geo: IpGeo) =>
    exit.length > 1 ? `${identity.throughProxy} · ${IpGeo.isV6(geo) ? "IPv6" : "IPv4"}` : identity.throughProxy;
  return (
    <Card component="section" sx={{ display: "grid", gap: 2, p: 2 }}>
      <Typography variant="titleMedium" component="h2">
        {identity.title}
      </Typography>
      <Box sx={{ display: "flex" }}>
        <RouteNode label={route.you} icon={<PhoneIcon />} />
        <RouteLink tone={tone} />
        <RouteNode label={route.proxy} icon={<ShieldIcon />} tone={tone} />
        <RouteLink tone={tone} />
        <RouteNode label={route.sites} icon={country ? <Flag country={country} size={26} /> : <GlobeIcon />} />
      </Box>
      <Divider />
      {exit.length === 0 && (
        <AddressTile label={identity.throughProxy} geo={null} missing={families ? undefined : "…"} />
      )}
      {exit.map((geo) => (
        <AddressTile
          key={geo.ip}
          label={label(geo)}
          geo={geo}
          kind={real && IpGeo.sameNetwork(real, geo) ? "yours" : undefined}
          showOrganisation
          showDetails
        />
      ))}
      {families && <AddressTile label={identity.withoutProxy} geo={real} showOrganisation />}
      <RegionTile hints={hints} />
      <Typography variant="bodySmall" color="textSecondary">
        {identity.hint}
      </Typography>
    </Card>
  );
}

function RouteNode({ label, icon, tone = color.onSurfaceVariant }: { label: string; icon: ReactNode; tone?: string }) {
  return (
    <Box sx={{ display: "grid", justifyItems: "center", alignContent: "start", gap: 0.75 }}>
      <Box sx={{ ...place, color: tone, bgcolor: tint(tone, 12), border: `1.5px solid ${tint(tone, 35)}` }}>{icon}</Box>
      <Typography variant="labelMedium" color="textSecondary">
        {label}
      </Typography>
    </Box>
  );
}

const place = { ...disc(44, 20), transition: "color 400ms" };

/** Brightens towards the sites. */
function RouteLink({ tone }: { tone: string }) {
  return (
    <Box aria-hidden sx={{ display: "flex", alignItems: "center", gap: 0.5, flexGrow: 1, height: 44, px: 0.75 }}>
      {[0, 1, 2, 3, 4, 5, 6].map((i) => (
        <Box key={i} sx={{ flex: 1, height: 3, borderRadius: 2, bgcolor: tint(tone, 25 + (50 * i) / 6) }} />
      ))}
    </Box>
  );
}

function RegionTile({ hints }: { hints: RegionHints }) {
  const { identity, source } = useTranslations().pages.leakTest;
  const nameCountry = useCountryName();
  const country = RegionHints.primary(hints);
  if (!country) return null;
  const others = [...RegionHints.countries(hints)].filter((code) => code !== country).slice(0, 3);
  const sources = RegionHints.sourcesOf(hints, country).map((name) => source[name]);
  return (
    <Box sx={{ display: "flex", alignItems: "center", gap: 1.5 }}>
      <Flag country={country} />
      <Box sx={{ flexGrow: 1, minWidth: 0 }}>
        <Typography variant="labelMedium" color="textSecondary" component="div">
          {identity.region}
        </Typography>
        <Typography variant="bodyMedium">{nameCountry(country)}</Typography>
        <Typography variant="bodySmall" color="textSecondary">
          {identity.regionFrom({ sources: sources.join(" · ") })}
        </Typography>
      </Box>
      {others.map((code) => (
        <Flag key={code} country={code} size={20} />
      ))}
    </Box>
  );
}
