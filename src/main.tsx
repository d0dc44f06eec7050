/*
 * Starts the app in a fixed order: the splash and the listener for uncaught errors come before the
 * device, and the container is built from the connected platform.
 */
import { handleUncaughtError, listenForUncaughtErrors } from "./core/crash/uncaught_errors.ts";
import { connectToDevice } from "./core/platform/connect_to_device.ts";
import { createContainer } from "./core/start_up/create_container.ts";
import { lazyBootstrap } from "./core/start_up/lazy_bootstrap.tsx";
import { supportRemoteControl } from "./core/widget/focus/remote_control.ts";
import { NativeSplash } from "./core/widget/native_splash.ts";

NativeSplash.preserve();
supportRemoteControl();
listenForUncaughtErrors(window);
/**
 * This top-level await holds back the steps below; if it rejects, no container is created and
 * nothing is bootstrapped.
 */
const platform = await connectToDevice({ onLost: NativeSplash.restore });
const container = createContainer(platform, { onUncaughtError: handleUncaughtError });
// Not awaited here: what is loaded on demand waits until this module is done.
void lazyBootstrap(container, document.getElementById("root") as HTMLElement);
