import { useEffect, useState } from "react";
import { useWatch } from "../../../../core/state/react.tsx";
import type { OutboundInfo } from "../../../../korvanecore/generated/kcore/outbounds_pb.ts";
import { isBusy, type Measure, speedOf } from "../../model/measure.ts";
import { activeProxyNotifierProvider } from "../../notifier/active_proxy_notifier.ts";
import { UploadSpeedChip } from "./upload_speed_chip.tsx";

/** Tests the speeds of the proxy in use. Their results go again after a while: the card is not a record. */
export function ServerSpeedChip({ server }: { server: OutboundInfo }) {
  const proxy = useWatch(activeProxyNotifierProvider.notifier);
  const upload = speedOf(server, "upload");
  const download = speedOf(server, "download");
  const isFresh = useFresh(isBusy(upload) || isBusy(download));
  const shown = (measure: Measure): Measure =>
    isFresh && !(measure.kind === "value" && measure.isStale) ? measure : { kind: "none" };
  return (
    <UploadSpeedChip
      upload={shown(upload)}
      download={shown(download)}
      onUpload={() => proxy.uploadTest()}
      onDownload={() => proxy.downloadTest()}
    />
  );
}

/** From the start of a test until twenty seconds after its end. */
function useFresh(isTesting: boolean): boolean {
  const [isFresh, setFresh] = useState(false);
  if (isTesting && !isFresh) setFresh(true);
  useEffect(() => {
    if (isTesting) return;
    const timer = setTimeout(() => setFresh(false), 20_000);
    return () => clearTimeout(timer);
  }, [isTesting]);
  return isFresh;
}
