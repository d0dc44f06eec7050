import SatelliteIcon from "@mui/icons-material/SatelliteAltRounded";
import Box from "@mui/material/Box";
import SvgIcon from "@mui/material/SvgIcon";
import type { ReactNode } from "react";
import alibaba from "simple-icons/icons/alibabacloud.svg";
import cloudflare from "simple-icons/icons/cloudflare.svg";
import digitalOcean from "simple-icons/icons/digitalocean.svg";
import fastly from "simple-icons/icons/fastly.svg";
import google from "simple-icons/icons/googlecloud.svg";
import hetzner from "simple-icons/icons/hetzner.svg";
import ovh from "simple-icons/icons/ovh.svg";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { disc } from "../../../core/theme/disc.ts";

/**
 * Hosts that many proxies stand at, by a word of their names, with the colours and marks that people know them by.
 * Letters stand in for a logo that the set of icons lacks.
 */
const hosts: readonly { word: string; color: string; mark: ReactNode }[] = [
  { word: "cloudflare", color: "#f38020", mark: <Shape url={cloudflare} /> },
  { word: "azure", color: "#0078d4", mark: <Letters size={30}>A</Letters> },
  { word: "amazon", color: "#232f3e", mark: <Letters size={40}>a</Letters> },
  { word: "oracle", color: "#f80000", mark: <Letters size={24}>Or</Letters> }, // a lone O would pass for Fastly's red ring
  { word: "hetzner", color: "#d50c2d", mark: <Shape url={hetzner} /> },
  { word: "ovh", color: "#123f6d", mark: <Shape url={ovh} /> },
  { word: "fastly", color: "#ff282d", mark: <Shape url={fastly} /> },
  { word: "digitalocean", color: "#0080ff", mark: <Shape url={digitalOcean} /> },
  { word: "alibaba", color: "#ff6a00", mark: <Shape url={alibaba} /> },
  { word: "google", color: "#4285f4", mark: <Shape url={google} /> },
  { word: "starlink", color: "#000000", mark: <SatelliteIcon fontSize="inherit" /> },
];

/** Marks an address of a well-known host; nothing for any other. */
export function OrganisationBadge({ organisation, size }: { organisation: string; size: number }) {
  const { organization } = useTranslations().pages.proxies.ipInfo;
  const host = hosts.find(({ word }) => organisation.toLowerCase().includes(word));
  if (!host) return null;
  return (
    <Box
      role="img"
      aria-label={`${organization} ${organisation}`}
      sx={{ ...disc(size), fontSize: size - 6, bgcolor: host.color, color: "#fff" }}
    >
      {host.mark}
    </Box>
  );
}

function Shape({ url }: { url: string }) {
  return (
    <Box sx={{ width: "1em", height: "1em", bgcolor: "currentColor", WebkitMask: `url("${url}") center / contain` }} />
  );
}

/** Drawn as an icon of 24 units, so that they keep their size whatever that of the text is. */
function Letters({ size, children }: { size: number; children: string }) {
  const height = size * (children === children.toLowerCase() ? 0.5 : 0.7);
  return (
    <SvgIcon fontSize="inherit" sx={{ overflow: "visible" }}>
      <text x={12} y={12 + height / 2} textAnchor="middle" fontSize={size} fontWeight={700}>
        {children}
      </text>
    </SvgIcon>
  );
}
