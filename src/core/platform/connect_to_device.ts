import type { Platform } from "./platform.ts";
import { remotePlatform } from "./remote_platform.ts";

/**
 * Connects to the device that served this page. `onLost` is called when the socket closes: what the page shows may be
 * out of date from then on. It never resolves without a connection, since the page is loaded again then.
 */
export async function connectToDevice({ onLost }: { readonly onLost?: () => void } = {}): Promise<Platform> {
  const token = document.querySelector<HTMLMetaElement>("meta[name=device-token]")?.content ?? "";
  const socket = new WebSocket(`ws://${location.host}/platform?token=${token}`);
  // A page that comes out of the back/forward cache has lost its socket.
  addEventListener("pageshow", ({ persisted }) => persisted && location.reload());
  socket.addEventListener("close", () => {
    onLost?.();
    reloadWhenDeviceAnswers();
  });
  await new Promise((resolve) => socket.addEventListener("open", resolve));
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
