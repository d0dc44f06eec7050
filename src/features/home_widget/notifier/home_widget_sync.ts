import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { provider } from "../../../core/state/provider.ts";
import { appLifecycleProvider } from "../../../core/utils/device/app_lifecycle.ts";
import { widgetChannel } from "../model/widget_channel.ts";
import { homeWidgetSnapshotProvider } from "./home_widget_snapshot.ts";

/** The host draws the widget anew with every snapshot. */
const pause = 700;

/** Tells the home-screen widget what it shows. */
export const homeWidgetSyncProvider = provider((ref) => {
  const { channels } = ref.read(platformProvider);
  let pending: string | null = null;
  let sent: string | null = null;
  let sentAt = Number.NEGATIVE_INFINITY;
  let timer: ReturnType<typeof setTimeout> | undefined;

  const flush = () => {
    clearTimeout(timer);
    timer = undefined;
    if (pending === null || pending === sent) return;
    sent = pending;
    sentAt = performance.now();
    channels.invoke(widgetChannel, "update", sent).catch(() => {
      sent = null; // goes out again with the next flush
    });
  };
  const take = (snapshot: string | null) => {
    if (snapshot === null) return;
    pending = snapshot;
    timer ??= setTimeout(flush, Math.max(0, sentAt + pause - performance.now()));
  };

  ref.listen(homeWidgetSnapshotProvider, (_, snapshot) => take(snapshot));
  take(ref.read(homeWidgetSnapshotProvider));
  // In the background timers may rest.
  ref.listen(appLifecycleProvider, (_, { value }) => value !== "resumed" && flush());
  ref.onDispose(() => clearTimeout(timer));
});
