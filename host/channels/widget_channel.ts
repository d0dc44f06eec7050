import type { Recorded } from "../device/recorded.ts";
import type { Switches } from "../device/switches.ts";
import type { User } from "../device/user.ts";
import type { ChannelHandlers } from "./channel.ts";

/** Stands in for the home-screen widget and the launcher. */
export const widgetChannel = (
  user: User,
  switches: Switches,
  recorded: Recorded,
): ChannelHandlers<"com.korvane.app/widget"> => ({
  update(snapshot) {
    recorded.widgetUpdates.push(snapshot);
    return null;
  },
  takeLink: (command) => user.takeWidgetCommand(command),
  toBack() {
    recorded.openedScreens.push("launcher");
    switches.turn({ lifecycle: "paused" });
    return null;
  },
});
