import { readTranslations } from "../../../core/localization/translations_provider.ts";
import { appLogger } from "../../../core/logger/logger.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import type { Reader } from "../../../core/state/ref.ts";
import { proxyUser } from "../../../core/utils/proxy_secret.ts";
import { ServiceMode } from "../../../singbox/model/service_mode.ts";
import { Disconnected } from "../../connection/model/connection_status.ts";
import { connectionNotifierProvider } from "../../connection/notifier/connection_notifier.ts";

import { mainOutboundsNotifierProvider } from "../../proxy/notifier/main_outbounds_notifier.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { windowNotifierProvider } from "../../window/notifier/window_notifier.ts";
import type { LocalProxyEndpoint } from "../model/terminal_proxy_command.ts";

/** Why an action was not carried out, for its caller to show; none when it was. */
type ErrorText = string | null;

const logger = appLogger("DesktopActions");

/** None while other programs can't use the local proxy. */
export function localProxyEndpoint(ref: Reader): LocalProxyEndpoint | null {
  if (!ref.read(ConfigOptions.enableMixedPort)) return null;
  const mode = ref.read(ConfigOptions.serviceModeInUse);
  if (takesAllTraffic(mode) && !ref.read(ConfigOptions.localProxyInVpn)) return null;
  const port = ref.read(ConfigOptions.mixedPort);
  const password = ref.read(ConfigOptions.lanSharingPassword);
  const asksForPassword = ref.read(ConfigOptions.localProxyAuth) && mode !== "systemProxy" && password !== "";
  return asksForPassword ? { port, user: proxyUser, password } : { port };
}

export async function setServiceModeFromDesktop(ref: Reader, mode: ServiceMode): Promise<ErrorText> {
  if (!ServiceMode.choices.includes(mode)) return `unsupported mode: ${ServiceMode.names[mode]}`;
  if (!serviceModeAllowed(ref, mode)) return readTranslations(ref).desktopControl.killSwitchKeepsVpn;
  logger.debug(`switching service mode: [ServiceMode.${mode}]`);
  await ref.read(ConfigOptions.serviceMode.notifier).update(mode);
  return null;
}

const serviceModeAllowed = (ref: Reader, mode: ServiceMode) =>
  !ref.read(ConfigOptions.killSwitch) || takesAllTraffic(mode);

const takesAllTraffic = (mode: ServiceMode) => mode === "tun" || mode === "router";

export async function selectProxyFromDesktop(ref: Reader, groupTag: string, proxyTag: string): Promise<ErrorText> {
  const result = await ref.read(mainOutboundsNotifierProvider.notifier).select(groupTag, proxyTag);
  if (result.ok) return null;
  logger.warning(`selecting [${proxyTag}] in [${groupTag}] failed`, result.failure);
  return String(result.failure);
}

export function toggleConnectionFromDesktop(ref: Reader): Promise<ErrorText> {
  const { value: status } = ref.read(connectionNotifierProvider);
  return !status || status instanceof Disconnected ? connectFromDesktop(ref) : disconnectFromDesktop(ref);
}

async function connectFromDesktop(ref: Reader): Promise<ErrorText> {
  const status = await ref.read(connectionNotifierProvider.future);
  if (status instanceof Disconnected) await ref.read(connectionNotifierProvider.notifier).toggleConnection();
  return null;
}

async function disconnectFromDesktop(ref: Reader): Promise<ErrorText> {
  const status = await ref.read(connectionNotifierProvider.future);
  const connection = ref.read(connectionNotifierProvider.notifier);
  if (status instanceof Disconnected || connection.isStoppingForGood) return null;
  if (ref.read(ConfigOptions.killSwitchHoldToStop)) {
    const { stopHint } = readTranslations(ref).pages.killSwitch;
    await ref.read(windowNotifierProvider.notifier).show();
    ref.read(inAppNotificationControllerProvider).showInfoToast(stopHint);
    return stopHint;
  }
  await connection.toggleConnection();
  return null;
}
