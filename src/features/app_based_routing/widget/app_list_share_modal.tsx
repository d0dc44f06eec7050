import FileIcon from "@mui/icons-material/AttachFileRounded";
import OpenInNewIcon from "@mui/icons-material/OpenInNewRounded";
import SendIcon from "@mui/icons-material/SendRounded";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import Typography from "@mui/material/Typography";
import { presentRegionName } from "../../../core/localization/region.ts";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { AppProxyMode } from "../../../core/model/app_proxy_mode.ts";
import { webAddresses } from "../../../core/model/web_addresses.ts";
import { Preferences } from "../../../core/preferences/preferences.ts";
import type { Close } from "../../../core/router/overlays.ts";
import { useContainer, useWatch } from "../../../core/state/react.tsx";
import { uriUtilsProvider } from "../../../core/utils/device/uri_utils.ts";
import { LazyList } from "../../../core/widget/lists/lazy_list.tsx";
import { sheetFooter } from "../../../core/widget/sheets/draggable_sheet.tsx";
import { telegramReportLinkFor } from "../../common/data/report_link.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { type AppChanges, shareOnGithub, shareWithBot } from "../notifier/share_app_changes.ts";
import { AppInfo } from "./app_info.tsx";

/** Shows what the user would change in the automatic selection, and sends it to its makers. */
export default function AppListShareModal({ close, ...changes }: AppChanges & { close: Close<void> }) {
  const t = useTranslations();
  const { share } = t.pages.settings.routing.appBasedRouting;
  const app = useContainer();
  const region = useWatch(ConfigOptions.region);
  const mode = useWatch(Preferences.perAppProxyMode);
  const bot = `\u2066@${new URL(webAddresses.reportBot).pathname.slice(1)}\u2069`;
  const { added, removed } = changes;
  return (
    <>
      <Box sx={{ px: 3, "& [tabindex]": { scrollMarginBottom: "9em" } }}>
        <Typography variant="titleLarge" component="h2">
          {share.title}
        </Typography>
        <Typography variant="bodyMedium" color="textSecondary">
          {presentRegionName(region, t)} · {AppProxyMode.present(mode, t)}
        </Typography>
        <Box sx={{ display: "flex", gap: 2, pt: 2, color: "onSurfaceVariant" }}>
          <SendIcon data-directed />
          <Typography variant="bodyMedium">{share.bot.where({ bot })}</Typography>
        </Box>
        {added.length > 0 && <Apps title={share.added({ n: added.length })} packages={added} />}
        {removed.length > 0 && <Apps title={share.removed({ n: removed.length })} packages={removed} />}
      </Box>
      <Box sx={footer}>
        <Button
          variant="outlined"
          onClick={async () => app.read(uriUtilsProvider).tryLaunch(await telegramReportLinkFor(app, "apps"))}
        >
          {share.bot.open}
        </Button>
        <Button variant="contained" startIcon={<FileIcon />} onClick={() => shareWithBot(app, changes)}>
          {share.bot.send}
        </Button>
        <Button
          startIcon={<OpenInNewIcon data-directed />}
          onClick={() => {
            close();
            void shareOnGithub(app, changes);
          }}
        >
          {share.action}
        </Button>
      </Box>
    </>
  );
}

function Apps({ title, packages }: { title: string; packages: readonly string[] }) {
  return (
    <>
      <Typography variant="titleSmall" component="h3" color="primary" sx={{ pt: 2 }}>
        {title}
      </Typography>
      <LazyList items={packages} keyOf={(packageName) => packageName} rowHeight={56} gap={0}>
        {(packageName) => <AppInfo packageName={packageName} />}
      </LazyList>
    </>
  );
}

const footer = { ...sheetFooter, px: 3, "& > :not(.MuiButton-text)": { flex: "1 0 auto", maxWidth: "100%" } } as const;
