import type { Platform } from "./platform.ts";
import { PlatformError } from "./platform_error.ts";
import { remotePlatform } from "./remote_platform.ts";

/** The device that served this page. */
export async function connectToDevice(): Promise<Platform> {
  const token = document.querySelector<HTMLMetaElement>("meta[name=device-token]")?.content ?? "";
  const socket = new WebSocket(`ws://${location.host}/platform?token=${token}`);
  await new Promise((resolve, reject) => {
    socket.addEventListener("open", resolve);
    socket.addEventListener("error", () => reject(new PlatformError("disconnected", "the device did not answer")));
  });
  // A page that the browser kept for its back button has lost the device for good.
  addEventListener("pageshow", ({ persisted }) => persisted && location.reload());
  return remotePlatform(socket);
}
