import type { ProviderContainer } from "../../../core/state/container.ts";
import { uriUtilsProvider } from "../../../core/utils/device/uri_utils.ts";
import { telegramReportLinkFor } from "../../common/data/report_link.ts";

/** Lets the user ask the makers for another service, or tell them that the check of this one is wrong. */
export async function openServiceRequestBot(app: Pick<ProviderContainer, "read">, service?: string): Promise<boolean> {
  return app.read(uriUtilsProvider).tryLaunch(await telegramReportLinkFor(app, "service", service));
}
