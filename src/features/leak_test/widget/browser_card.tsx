import CookieIcon from "@mui/icons-material/CookieOutlined";
import ExtensionIcon from "@mui/icons-material/ExtensionOutlined";
import FingerprintIcon from "@mui/icons-material/FingerprintRounded";
import HubIcon from "@mui/icons-material/HubOutlined";
import OpenIcon from "@mui/icons-material/OpenInNewRounded";
import PawIcon from "@mui/icons-material/PetsOutlined";
import PrivacyIcon from "@mui/icons-material/PrivacyTipOutlined";
import ShieldIcon from "@mui/icons-material/ShieldOutlined";
import ShuffleIcon from "@mui/icons-material/ShuffleRounded";
import ExploreIcon from "@mui/icons-material/TravelExploreRounded";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import ButtonBase from "@mui/material/ButtonBase";
import Typography from "@mui/material/Typography";
import { type ReactNode, useState } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { color, tint } from "../../../core/theme/css_colors.ts";
import { disc } from "../../../core/theme/disc.ts";
import { uriUtilsProvider } from "../../../core/utils/device/uri_utils.ts";
import { TipRow } from "../../common/widget/tip_row.tsx";
import { outsidePages } from "../data/outside_pages.ts";
import { Advice } from "./advice.tsx";
import { CheckCard } from "./check_card.tsx";
import { SubHeading } from "./sub_heading.tsx";

const browsers = [
  { name: "mullvad", badge: "uniform", icon: <ShieldIcon /> },
  { name: "tor", badge: "uniform", icon: <HubIcon /> },
  { name: "librewolf", badge: "uniform", icon: <PawIcon /> },
  { name: "brave", badge: "randomized", icon: <ShuffleIcon /> },
] as const;

const shuffled = () =>
  browsers
    .map((browser) => ({ browser, place: Math.random() }))
    .sort((a, b) => a.place - b.place)
    .map(({ browser }) => browser);

/** By what sites recognise a browser whatever its address, and which browsers resist. */
export function BrowserCard() {
  const t = useTranslations().pages.leakTest.browser;
  const uris = useWatch(uriUtilsProvider);
  const [inRandomOrder] = useState(shuffled);
  return (
    <CheckCard icon={<FingerprintIcon />} title={t.title} verdict={null} summary={t.verdict} about={t.about}>
      <TipRow icon={<PrivacyIcon />}>{t.tipPrivate}</TipRow>
      <TipRow icon={<CookieIcon />}>{t.tipCookies}</TipRow>
      <SubHeading>{t.browsers}</SubHeading>
      <Typography variant="bodySmall" color="textSecondary">
        {t.browsersAbout}
      </Typography>
      <Typography variant="bodySmall" color="textSecondary">
        {t.randomOrder}
      </Typography>
      {inRandomOrder.map(({ name, badge, icon }) => (
        <BrowserTile
          key={name}
          icon={icon}
          text={t[name]}
          badge={t[badge]}
          onOpen={() => uris.tryLaunch(outsidePages.browsers[name])}
        />
      ))}
      <Advice verdict="leak" text={t.extensions} icon={<ExtensionIcon fontSize="small" />} />
      <TipRow icon={<ExploreIcon />}>{t.tipTest}</TipRow>
      <Button
        variant="outlined"
        startIcon={<OpenIcon data-directed />}
        onClick={() => uris.tryLaunch(outsidePages.fingerprintTest)}
        sx={{ justifySelf: "end" }}
      >
        {t.test}
      </Button>
    </CheckCard>
  );
}

interface TileProps {
  icon: ReactNode;
  /** The name, a colon, and what is special about it. */
  text: string;
  badge: string;
  onOpen: () => void;
}

function BrowserTile({ icon, text, badge, onOpen }: TileProps) {
  const [name = "", ...about] = text.split(":");
  return (
    <ButtonBase onClick={onOpen} sx={tile}>
      <Box sx={symbol}>{icon}</Box>
      <Box sx={{ flexGrow: 1, minWidth: 0 }}>
        <Box sx={{ display: "flex", flexWrap: "wrap", alignItems: "center", columnGap: 1 }}>
          <Typography variant="titleSmall">{name}</Typography>
          <Typography variant="labelSmall" color="primary">
            {badge}
          </Typography>
        </Box>
        <Typography variant="bodySmall" color="textSecondary">
          {about.join(":").trim()}
        </Typography>
      </Box>
      <OpenIcon data-directed fontSize="small" color="action" />
    </ButtonBase>
  );
}

const tile = {
  display: "flex",
  alignItems: "start",
  gap: 1.5,
  p: 1.5,
  borderRadius: 3.5,
  textAlign: "start",
  bgcolor: "surfaceContainer",
};
const symbol = {
  ...disc(32, 18),
  color: "primary.main",
  bgcolor: tint(color.primary, 14),
};
