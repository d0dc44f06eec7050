import DownloadIcon from "@mui/icons-material/VerticalAlignBottomRounded";
import UploadIcon from "@mui/icons-material/VerticalAlignTopRounded";
import PingIcon from "@mui/icons-material/WifiTetheringRounded";
import Box from "@mui/material/Box";
import { useTranslations } from "../../../../core/localization/use_translations.ts";
import { useContainer } from "../../../../core/state/react.tsx";
import type { OutboundInfo } from "../../../../korvanecore/generated/kcore/outbounds_pb.ts";
import { delayOf, speedOf } from "../../model/measure.ts";
import { chooseUploadTestSize } from "../../notifier/choose_upload_test_size.ts";
import { proxiesOverviewNotifierProvider } from "../../notifier/proxies_overview_notifier.ts";
import { SpeedTile } from "./speed_tile.tsx";

/** How fast an outbound is. A tap measures it again, a long press chooses how much a speed test sends. */
export function Speeds({ outbound }: { outbound: OutboundInfo }) {
  const { ping, upload, download } = useTranslations().dialogs.proxyInfo;
  const app = useContainer();
  const proxies = () => app.read(proxiesOverviewNotifierProvider.notifier);
  const { tag, isGroup } = outbound;
  const chooseSize = () => void chooseUploadTestSize(app);
  return (
    <Box sx={{ display: "grid", gridTemplateColumns: "repeat(3, 1fr)", gap: 1 }}>
      <SpeedTile
        icon={<PingIcon fontSize="small" />}
        label={ping}
        unit="ms"
        measure={delayOf(outbound)}
        onTap={() => proxies().urlTest(tag)}
      />
      <SpeedTile
        icon={<UploadIcon fontSize="small" />}
        label={upload}
        unit="Mbps"
        measure={speedOf(outbound, "upload")}
        onTap={isGroup ? undefined : () => proxies().uploadTest(tag)}
        onLongPress={chooseSize}
      />
      <SpeedTile
        icon={<DownloadIcon fontSize="small" />}
        label={download}
        unit="Mbps"
        measure={speedOf(outbound, "download")}
        onTap={isGroup ? undefined : () => proxies().downloadTest(tag)}
        onLongPress={chooseSize}
      />
    </Box>
  );
}
