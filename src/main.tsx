import { listenForUncaughtErrors } from "./core/crash/uncaught_errors.ts";
import { connectToDevice } from "./core/platform/connect_to_device.ts";
import { platformProvider } from "./core/platform/platform_provider.ts";
import { lazyBootstrap } from "./core/start_up/lazy_bootstrap.tsx";
import { ProviderContainer } from "./core/state/container.ts";
import { NativeSplash } from "./core/widget/native_splash.ts";

NativeSplash.preserve();
listenForUncaughtErrors(window);
const platform = await connectToDevice();
const container = new ProviderContainer({
  overrides: [platformProvider.overrideWith(() => ({ build: () => platform }))],
});
await lazyBootstrap(container, document.getElementById("root") as HTMLElement);
