import { provider } from "../../../core/state/provider.ts";
import type { OutboundInfo } from "../../../korvanecore/generated/kcore/outbounds_pb.ts";
import { proxiesOverviewNotifierProvider } from "./proxies_overview_notifier.ts";

/** The proxies of the main group by their tags, whichever group is shown; empty without a running core. */
export const runningProxiesProvider = provider(
  (ref): ReadonlyMap<string, OutboundInfo> => {
    ref.watch(proxiesOverviewNotifierProvider);
    const group = ref.watch(proxiesOverviewNotifierProvider.notifier).mainGroup;
    return new Map(group?.items.flatMap((item) => (item.isGroup ? [] : [[item.tag, item]])));
  },
  { disposeDelay: 0 },
);
