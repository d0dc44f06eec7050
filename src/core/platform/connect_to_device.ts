import type { Platform } from "./platform.ts";
import { PlatformError } from "./platform_error.ts";
import { remotePlatform } from "./remote_platform.ts";

/**
 * Connects to the device that served this page. `onLost` is called when the socket closes: what the page shows may be
 * out of date from then on.
 */
export async function connectToDevice({ onLost }: { readonly onLost?: () => void } = {}): Promise<Platform> {
  const token = document.querySelector<HTMLMetaElement>("meta[name=device-token]")?.content ?? "";
  const socket = new WebSocket(`ws://${location.host}/platform?token=${token}`);
  await new Promise((resolve, reject) => {
    socket.addEventListener("open", resolve);
    socket.addEventListener("error", () => reject(new PlatformError("disconnected", "the device did not answer")));
  });
  // A page that comes out of the back/forward cache has lost its socket.
  addEventListener("pageshow", ({ persisted }) => persisted && location.reload());
  socket.addEventListener("close", () => {
    onLost?.();
    reloadWhenDeviceAnswers();
  });
  return remotePlatform(socket);
}

/** A restarted device has a new token, which the page gets only by loading again. */
function reloadWhenDeviceAnswers() {
  setTimeout(async () => {
    const response = await fetch("/", { cache: "no-store" }).catch(() => undefined);
    if (response?.ok) location.reload();
    else reloadWhenDeviceAnswers();
  }, 1000);
}
