import ChevronIcon from "@mui/icons-material/ChevronRightRounded";
import Box from "@mui/material/Box";
import ButtonBase from "@mui/material/ButtonBase";
import CircularProgress from "@mui/material/CircularProgress";
import Typography from "@mui/material/Typography";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { CountryFlag } from "../../../core/widget/country_flag.tsx";
import type { ServiceCheckResult } from "../../../korvanecore/generated/kcore/service_check_pb.ts";
import { serviceBrand } from "./service_brand.ts";
import { serviceDetail } from "./service_detail.ts";
import { ServiceMark } from "./service_mark.tsx";
import { serviceStatusLook } from "./service_status_look.ts";

/** Whether one service works; a tap tells how that was found out. */
export function ServiceCheckRow({ result, onTap }: { result: ServiceCheckResult; onTap: () => void }) {
  const t = useTranslations();
  const brand = serviceBrand(t, result.id);
  const look = serviceStatusLook(t, result.status);
  const detail = serviceDetail(t, result.detail);
  return (
    <ButtonBase disabled={!look.Icon} onClick={onTap} sx={row}>
      <ServiceMark brand={brand} look={look} radius={16} />
      <Box sx={{ flexGrow: 1, minWidth: 0 }}>
        <Box sx={{ display: "flex", flexWrap: "wrap", alignItems: "center", columnGap: 1 }}>
          <Typography component="span" color="textPrimary" sx={{ fontWeight: 600 }}>
            <bdi>{brand.name}</bdi>
          </Typography>
          {look.Icon ? (
            <Typography component="span" variant="bodyMedium" sx={{ color: look.color }}>
              {look.text}
            </Typography>
          ) : (
            <CircularProgress size={12} aria-label={look.text} />
          )}
        </Box>
        {(result.region || detail) && (
          <Typography variant="bodySmall" color="textSecondary" component="div" sx={{ display: "flex", gap: 0.75 }}>
            {result.region && <Region code={result.region} size={14} />}
            <bdi>{detail}</bdi>
          </Typography>
        )}
      </Box>
      {look.Icon && <ChevronIcon data-directed color="action" fontSize="small" />}
    </ButtonBase>
  );
}

const row = {
  display: "flex",
  gap: 1.5,
  width: "100%",
  minHeight: 48,
  px: 1,
  py: 0.75,
  borderRadius: 3,
  textAlign: "start",
};

/** The country in which a service sees the user. */
export const Region = ({ code, size }: { code: string; size: number }) => (
  <Box component="span" sx={{ flex: "none", display: "inline-flex", alignItems: "center", gap: 0.5 }}>
    <CountryFlag country={code} size={size} radius={3} />
    <bdi>{code}</bdi>
  </Box>
);
