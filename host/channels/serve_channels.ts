import { EMPTY, map, type Observable } from "rxjs";
import type { EventChannels, MethodChannels } from "../../src/core/platform/channel_table.ts";
import type { Channels } from "../../src/core/platform/channels.ts";
import type { VpnService } from "../core/vpn_service.ts";
import type { Recorded } from "../device/recorded.ts";
import type { Switches } from "../device/switches.ts";
import type { User } from "../device/user.ts";
import type { ChannelHandlers } from "./channel.ts";
import { dynamicColorChannel } from "./dynamic_color_channel.ts";
import { openedFilesChannel } from "./opened_files_channel.ts";
import { platformChannel } from "./platform_channel.ts";
import { vpnAlertEvents, vpnChannel, vpnStatusEvents } from "./vpn_channels.ts";
import { widgetChannel } from "./widget_channel.ts";

interface Dependencies {
  readonly switches: Switches;
  readonly recorded: Recorded;
  readonly user: User;
  readonly vpnService: () => Promise<VpnService>;
}

/** Serves the whole channel table: a channel or a method that is left out doesn't compile. */
export function serveChannels({ switches, recorded, user, vpnService }: Dependencies): Channels {
  const methods: { readonly [Channel in keyof MethodChannels]: ChannelHandlers<Channel> } = {
    "com.korvane.app/method": vpnChannel(vpnService),
    "com.korvane.app/platform": platformChannel(switches, recorded),
    "com.korvane.app/widget": widgetChannel(user, switches, recorded),
    "com.korvane.app/opened_files": openedFilesChannel(user),
    "com.korvane.app/dynamic_color": dynamicColorChannel(switches),
  };
  const events: { readonly [Channel in keyof EventChannels]: Observable<EventChannels[Channel]> } = {
    "com.korvane.app/service.status": vpnStatusEvents(vpnService),
    "com.korvane.app/service.alerts": vpnAlertEvents(vpnService),
    "com.korvane.app/opened_files": user.openedFiles.pipe(map(() => "opened")),
  };
  // The names arrive over a socket, so they may be ones that the table doesn't have.
  return {
    async invoke(channel, method, ...args) {
      const isServed = Object.hasOwn(methods, channel) && Object.hasOwn(methods[channel], method);
      return isServed ? Reflect.apply(methods[channel][method], undefined, args) : null;
    },
    events: (channel) => (Object.hasOwn(events, channel) ? events[channel] : EMPTY),
  };
}
