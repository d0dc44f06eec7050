import type { User } from "../device/user.ts";
import type { ChannelHandlers } from "./channel.ts";

/** Hands over the documents that the user opened with the app. */
export const openedFilesChannel = (user: User): ChannelHandlers<"com.korvane.app/opened_files"> => ({
  take: () => user.takeOpenedFiles().map(({ name, content }) => ({ name, bytes: content })),
});
