import UnknownIcon from "@mui/icons-material/HelpOutlineRounded";
import Box from "@mui/material/Box";
import type { ReactNode } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { color } from "../../../core/theme/css_colors.ts";
import { CountryFlag } from "../../../core/widget/country_flag.tsx";
import type { IpInfo } from "../../../korvanecore/generated/kcore/outbounds_pb.ts";
import type { FlagCountries } from "../model/outbound_flag.ts";
import { OrganisationBadge } from "./organisation_badge.tsx";

interface Props {
  countries: FlagCountries;
  size: number;
}

/** Where a proxy's traffic leaves the tunnel and, if that is elsewhere, where its server stands. */
export function ProxyCountryFlag({ countries: { look, primary, secondary }, size }: Props) {
  const { country, exitCountry, serverCountry } = useTranslations().pages.proxies.ipInfo;
  if (!primary?.countryCode) return <UnknownIcon titleAccess={country} sx={{ fontSize: size }} />;
  const exit = primary.countryCode.toUpperCase();
  if (!secondary) {
    return (
      <Picture name={`${country}: ${exit}`} size={size} end={primary}>
        <CountryFlag country={exit} size={size - 8} />
      </Picture>
    );
  }
  const server = secondary.countryCode.toUpperCase();
  const name = `${exitCountry}: ${exit}, ${serverCountry}: ${server}`;
  if (look === "split") {
    return (
      <Picture name={name} size={size} start={secondary} end={primary}>
        <CountryFlag country={exit} size={size - 8} />
        <Box sx={upperHalf}>
          <CountryFlag country={server} size={size - 8} />
        </Box>
        <Box component="svg" data-directed viewBox="0 0 32 32" sx={{ stroke: "var(--surface)", strokeWidth: 1.5 }}>
          <path d="M32 0 0 32" />
        </Box>
      </Picture>
    );
  }
  return (
    <Picture name={name} size={size} end={primary}>
      <CountryFlag country={exit} size={size - 8} />
      <Bubble diameter={size / 2}>
        <CountryFlag country={server} size={size / 2 - 4} radius={size / 4} />
      </Bubble>
    </Picture>
  );
}

/** A clip path is not mirrored. */
const upperHalf = {
  display: "flex",
  clipPath: "polygon(0 0, 100% 0, 0 100%)",
  "[dir=rtl] &": { clipPath: "polygon(0 0, 100% 0, 100% 100%)" },
};

interface PictureProps {
  name: string;
  size: number;
  /** Whose hosts are marked in the upper start and the lower end corner. */
  start?: IpInfo;
  end: IpInfo;
  children: ReactNode;
}

function Picture({ name, size, start, end, children }: PictureProps) {
  return (
    <Box sx={{ flex: "none", position: "relative", width: size, height: size }}>
      <Box
        role="img"
        aria-label={name}
        sx={{ position: "absolute", inset: 4, "& > *": { position: "absolute", inset: 0 } }}
      >
        {children}
      </Box>
      {start && (
        <Box sx={{ position: "absolute", top: 0, left: 0 }}>
          <OrganisationBadge organisation={start.org} size={size / 2.5} />
        </Box>
      )}
      <Box sx={{ position: "absolute", bottom: 0, right: 0 }}>
        <OrganisationBadge organisation={end.org} size={size / 2.5} />
      </Box>
    </Box>
  );
}

/** The server speaks from the upper corner; the tail points at the exit. */
function Bubble({ diameter, children }: { diameter: number; children: ReactNode }) {
  return (
    <Box
      sx={{
        "&&": { top: -4, left: -4, bottom: "auto", right: "auto" }, // `inset` is not mirrored
        display: "grid",
        placeItems: "center",
        width: diameter,
        height: diameter,
        borderRadius: "50% 50% 15%",
        bgcolor: "primary.main",
        boxShadow: `0 0 0 1px ${color.surfaceContainerHigh}`,
      }}
    >
      {children}
    </Box>
  );
}
