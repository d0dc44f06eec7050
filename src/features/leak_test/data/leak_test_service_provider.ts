import { DioHttpClient } from "../../../core/http_client/dio_http_client.ts";
import { httpClientProvider } from "../../../core/http_client/http_client_provider.ts";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { provider } from "../../../core/state/provider.ts";
import { runningOptionsProvider } from "../../connection/data/running_options.ts";
import { appProxyProvider } from "../../settings/data/app_proxy.ts";
import { LeakTestService } from "./leak_test_service.ts";

/** Asks through the local proxy, as the programs do that are set to use it. */
const mixedPortLeakTestServiceProvider = provider(
  (ref) => new LeakTestService(ref.watch(httpClientProvider), ref.watch(platformProvider).network),
  { disposeDelay: 0 },
);

/** Asks through the app's own port: Android keeps the app itself outside of the VPN. Null without that port. */
const appPortLeakTestServiceProvider = provider(
  (ref) => {
    const appProxy = ref.watch(appProxyProvider);
    if (!appProxy) return null;
    const { network } = ref.watch(platformProvider);
    const http = new DioHttpClient(network, ref.watch(httpClientProvider).userAgent);
    http.setProxyPort(appProxy.port);
    http.proxySecret = appProxy.secret;
    return new LeakTestService(http, network);
  },
  { disposeDelay: 0 },
);

/** In the proxy modes only what is set to use the proxy goes through it. */
export const proxyModeProvider = provider((ref) => ref.watch(runningOptionsProvider)?.enableTun === false, {
  disposeDelay: 0,
});

/** Asks the way that the traffic of other apps takes. */
export const leakTestServiceProvider = provider(
  (ref) => {
    const appPort = ref.watch(proxyModeProvider) ? null : ref.watch(appPortLeakTestServiceProvider);
    return appPort ?? ref.watch(mixedPortLeakTestServiceProvider);
  },
  { disposeDelay: 0 },
);
