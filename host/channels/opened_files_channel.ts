import { map } from "rxjs";
import type { User } from "../device/user.ts";
import type { Channel } from "./channel.ts";

/** Documents that the user opened with the app. */
export const openedFilesChannel = (user: User): Channel => ({
  name: "com.korvane.app/opened_files",
  invoke: (method) =>
    method === "take" ? user.takeOpenedFiles().map(({ name, content }) => ({ name, bytes: content })) : null,
  events: user.openedFiles.pipe(map(() => "opened")),
});
