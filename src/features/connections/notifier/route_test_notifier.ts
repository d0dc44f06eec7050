import { appLogger } from "../../../core/logger/logger.ts";
import { type AsyncValue, asyncData, asyncError, asyncLoading } from "../../../core/state/async_value.ts";
import { Notifier } from "../../../core/state/notifier.ts";
import { notifierProvider } from "../../../core/state/provider.ts";
import { exceptionHandler } from "../../../core/utils/exception_handler.ts";
import type { RouteTestResponse } from "../../../korvanecore/generated/kcore/connections_pb.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";
import { errorText } from "../../../korvanecore/rpc_texts.ts";

const logger = appLogger("RouteTestNotifier");

/** Where the core would send a connection, as last asked; null before the first question. */
export class RouteTestNotifier extends Notifier<AsyncValue<RouteTestResponse> | null> {
  build() {
    return null;
  }

  /** Without an app it is the route for any of them. */
  async test(target: string, process: string): Promise<void> {
    if (!target.trim()) return;
    this.state = asyncLoading;
    const core = this.ref.read(korvaneCoreServiceProvider);
    const answer = await exceptionHandler(
      () => core.testRoute(target.trim(), process.trim()),
      (error) => {
        logger.warning("route test failed", error);
        return errorText(error);
      },
    );
    this.state = answer.ok ? asyncData(answer.value) : asyncError(answer.failure);
  }
}

export const routeTestNotifierProvider = notifierProvider(() => new RouteTestNotifier(), { disposeDelay: 0 });
