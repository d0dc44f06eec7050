import type { Platform } from "./platform.ts";
import { PlatformError } from "./platform_error.ts";
import { remotePlatform } from "./remote_platform.ts";

/** The device that served this page. Once it is lost, nothing that the page shows is known to be true any more. */
export async function connectToDevice({ onLost }: { readonly onLost?: () => void } = {}): Promise<Platform> {
  const token = document.querySelector<HTMLMetaElement>("meta[name=device-token]")?.content ?? "";
  const socket = new WebSocket(`ws://${location.host}/platform?token=${token}`);
  await new Promise((resolve, reject) => {
    socket.addEventListener("open", resolve);
    socket.addEventListener("error", () => reject(new PlatformError("disconnected", "the device did not answer")));
  });
  // A page that the browser kept for its back button has lost the device for good.
  addEventListener("pageshow", ({ persisted }) => persisted && location.reload());
  socket.addEventListener("close", () => {
    onLost?.();
    reloadWhenDeviceAnswers();
  });
  return remotePlatform(socket);
}

/** A device that has started again accepts only a page that it served itself. */
function reloadWhenDeviceAnswers() {
  setTimeout(async () => {
    const response = await fetch("/", { cache: "no-store" }).catch(() => undefined);
    if (response?.ok) location.reload();
    else reloadWhenDeviceAnswers();
  }, 1000);
}
