import type { Recorded } from "../device/recorded.ts";
import type { User } from "../device/user.ts";
import type { Channel } from "./channel.ts";

/** The home-screen widget. */
export const widgetChannel = (user: User, recorded: Recorded): Channel => ({
  name: "com.korvane.app/widget",
  invoke(method, args) {
    switch (method) {
      case "update":
        recorded.widgetUpdates.push(String(args));
        return null;
      case "takeLink":
        return user.takeWidgetCommand(String(args));
      case "toBack":
        recorded.openedScreens.push("launcher");
        return null;
      default:
        return null;
    }
  },
});
