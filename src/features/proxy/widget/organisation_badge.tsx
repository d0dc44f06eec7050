import CloudIcon from "@mui/icons-material/CloudRounded";
import SatelliteIcon from "@mui/icons-material/SatelliteAltRounded";
import Box from "@mui/material/Box";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { disc } from "../../../core/theme/disc.ts";

/** Hosts that many proxies stand at, by a word of their names, with the colours that people know them by. */
const hosts: Readonly<Record<string, string>> = {
  cloudflare: "#f38020",
  azure: "#0078d4",
  amazon: "#232f3e",
  oracle: "#f80000",
  hetzner: "#d50c2d",
  ovh: "#123f6d",
  fastly: "#ff282d",
  digitalocean: "#0080ff",
  alibaba: "#ff6a00",
  google: "#4285f4",
  starlink: "#000000",
};

/** Marks an address of a well-known host; nothing for any other. */
export function OrganisationBadge({ organisation, size }: { organisation: string; size: number }) {
  const { organization } = useTranslations().pages.proxies.ipInfo;
  const name = Object.keys(hosts).find((host) => organisation.toLowerCase().includes(host));
  if (!name) return null;
  const Icon = name === "starlink" ? SatelliteIcon : CloudIcon;
  return (
    <Box
      role="img"
      aria-label={`${organization} ${organisation}`}
      sx={{
        ...disc(size),
        bgcolor: hosts[name],
        color: "#fff",
      }}
    >
      <Icon sx={{ fontSize: size - 6 }} />
    </Box>
  );
}
