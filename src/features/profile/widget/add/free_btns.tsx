import FragmentIcon from "@mui/icons-material/ContentCutRounded";
import ShieldIcon from "@mui/icons-material/ShieldOutlined";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import Card from "@mui/material/Card";
import CardActionArea from "@mui/material/CardActionArea";
import CircularProgress from "@mui/material/CircularProgress";
import Stack from "@mui/material/Stack";
import Typography from "@mui/material/Typography";
import { GithubUnreachable } from "../../../../core/http_client/fetch_from_github.ts";
import { useTranslations } from "../../../../core/localization/use_translations.ts";
import { dialogNotifierProvider } from "../../../../core/router/dialog/dialog_notifier.ts";
import { useContainer, useWatch } from "../../../../core/state/react.tsx";
import { CustomTextScroll } from "../../../../core/widget/motion/custom_text_scroll.tsx";
import { ConfigOptions } from "../../../settings/data/config_options.ts";
import { choicesFor, type FreeProfile } from "../../model/free_profile.ts";
import { addProfileNotifierProvider } from "../../notifier/add_profile_notifier.ts";
import {
  freeProfilesFilteredByRegionProvider,
  freeProfilesNotifierProvider,
} from "../../notifier/free_profiles_notifier.ts";

/** The subscriptions that everyone in the user's region may use. */
export function FreeBtns() {
  const { errors, pages } = useTranslations();
  const app = useContainer();
  const region = useWatch(ConfigOptions.region);
  const hasAny = useWatch(freeProfilesNotifierProvider, ({ value = [] }) => value.length > 0);
  const { kind, value: profiles, error } = useWatch(freeProfilesFilteredByRegionProvider);
  const { failedToLoad, freeSubNotFound, freeSubNotFoundForRegion } = pages.profiles;

  if (kind === "data" && profiles.length > 0) {
    return (
      <Box sx={grid}>
        {profiles.map((profile) => (
          <FreeBtn key={profile.sublink} profile={profile} />
        ))}
      </Box>
    );
  }
  return (
    <Stack sx={{ alignItems: "center", justifyContent: "center", gap: 1, minHeight: 160, p: 2, textAlign: "center" }}>
      {kind === "loading" && <CircularProgress aria-label={pages.profiles.title} />}
      {kind === "data" && (hasAny ? freeSubNotFoundForRegion({ region }) : freeSubNotFound)}
      {kind === "error" && (
        <>
          {error instanceof GithubUnreachable ? errors.githubUnreachable : failedToLoad}
          <Button onClick={() => app.invalidate(freeProfilesNotifierProvider)}>{errors.tryAgain}</Button>
        </>
      )}
    </Stack>
  );
}

function FreeBtn({ profile }: { profile: FreeProfile }) {
  const { $meta } = useTranslations();
  const app = useContainer();
  const language = $meta.locale === "fa" ? "fa" : "en";
  const title = profile.title[language];
  const add = async () => {
    const consent = profile.consent[language];
    const isAgreed = await app.read(dialogNotifierProvider).showFreeProfileConsent({ title, consent });
    if (!isAgreed) return;
    await app.read(addProfileNotifierProvider.notifier).addManual(profile.sublink, choicesFor(profile, title));
  };
  return (
    <Card variant="outlined" sx={{ bgcolor: "transparent" }}>
      <CardActionArea onClick={add} sx={{ height: "100%", minHeight: 72, p: 1.5 }}>
        <Stack direction="row" sx={{ justifyContent: "space-between", gap: 1 }}>
          <Typography variant="titleSmall">{title}</Typography>
          <NeededFeatures features={profile.neededFeatures ?? []} />
        </Stack>
        <CustomTextScroll variant="bodySmall" color="textSecondary">
          {profile.tags[language].join(" · ")}
        </CustomTextScroll>
      </CardActionArea>
    </Card>
  );
}

function NeededFeatures({ features }: { features: readonly string[] }) {
  const { warp, psiphon, fragment } = useTranslations().common;
  const known = [
    { name: "warp_over_proxies", label: warp, Icon: ShieldIcon },
    { name: "psiphon_over_proxies", label: psiphon, Icon: ShieldIcon },
    { name: "fragment", label: fragment, Icon: FragmentIcon },
  ];
  return (
    <Stack sx={{ flex: "none", color: "primary.main", typography: "labelSmall" }}>
      {known
        .filter(({ name }) => features.includes(name))
        .map(({ name, label, Icon }) => (
          <Stack key={name} component="span" direction="row" sx={{ alignItems: "center", gap: 0.5 }}>
            <Icon sx={{ fontSize: 12 }} />
            {label}
          </Stack>
        ))}
    </Stack>
  );
}

const grid = {
  display: "grid",
  gridTemplateColumns: "repeat(auto-fill, minmax(min(100%, 200px), 1fr))",
  gap: 1,
  pt: 2,
  "& button": { scrollMarginBlock: "96px" }, // what has the focus stays clear of the bar below
};
