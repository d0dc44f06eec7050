import { appInfoProvider } from "../model/app_info_provider.ts";
import { platformProvider } from "../platform/platform_provider.ts";
import { requireValue } from "../state/async_value.ts";
import { provider } from "../state/provider.ts";
import { DioHttpClient } from "./dio_http_client.ts";

/** Where the running core takes the app's own requests; start-up takes it from the connection options. */
export const localProxyProvider = provider(() => ({ port: 0, secret: "" }));

export const httpClientProvider = provider((ref) => {
  const { port, secret } = ref.watch(localProxyProvider);
  const client = new DioHttpClient(
    ref.watch(platformProvider).network,
    ref.watch(appInfoProvider, requireValue).userAgent,
  );
  client.setProxyPort(port);
  client.proxySecret = secret;
  return client;
});
