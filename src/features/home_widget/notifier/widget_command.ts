import { readTranslations } from "../../../core/localization/translations_provider.ts";
import { appLogger } from "../../../core/logger/logger.ts";
import { inAppNotificationControllerProvider } from "../../../core/notification/in_app_notification_controller.ts";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { bottomSheetsNotifierProvider } from "../../../core/router/bottom_sheets/bottom_sheets_notifier.ts";
import type { Reader } from "../../../core/state/ref.ts";
import { Disconnected } from "../../connection/model/connection_status.ts";
import { connectionNotifierProvider } from "../../connection/notifier/connection_notifier.ts";
import { reconnectProvider } from "../../connection/notifier/reconnect.ts";
import { activeProfileProvider } from "../../profile/data/active_profile.ts";
import { profileRepositoryProvider } from "../../profile/data/profile_repository.ts";
import { updateProfileNotifierProvider } from "../../profile/notifier/update_profile_notifier.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { widgetChannel } from "../model/widget_channel.ts";
import { flipQuickToggle, quickToggleOn, quickToggles } from "./quick_toggle.ts";

const logger = appLogger("HomeWidgetActions");

/** Other apps may send these, too, because none changes what the user has set up, or ends the protection. */
const openToAll = ["connect", "killswitch", "proxies", "profiles", "add"];

/** Does what a button of the home-screen widget stands for, such as "toggle/ipv6/on". */
export async function runWidgetCommand(ref: Reader, command: string): Promise<void> {
  const [name = "", argument = "", state] = command.split("/");
  if (!openToAll.includes(name) && !(await isFromWidget(ref, command))) return;
  const sheets = ref.read(bottomSheetsNotifierProvider);
  switch (name) {
    case "profiles":
      return sheets.showProfilesOverview();
    case "add":
      return sheets.showAddProfile();
    case "killswitch":
      return showStopHint(ref);
    case "toggle":
      return setToggle(ref, argument, state);
    case "update":
      return updateActiveSubscription(ref);
    case "profile":
      if (!argument) return;
      await selectProfile(ref, argument);
      if (!(await ref.read(reconnectProvider)()).ok) return; // the user is being told why
      return void ref
        .read(platformProvider)
        .channels.invoke(widgetChannel, "toBack")
        .catch(() => {});
    case "connect":
    case "disconnect":
      return setConnection(ref, name === "connect");
  }
}

export async function selectProfile(ref: Reader, id: string): Promise<void> {
  const profiles = await ref.read(profileRepositoryProvider.future);
  const outcome = await profiles.setAsActive(id);
  if (!outcome.ok) logger.warning(`failed to set [${id}] as active profile`, outcome.failure);
}

async function updateActiveSubscription(ref: Reader): Promise<void> {
  const profile = await ref.read(activeProfileProvider.future);
  if (profile?.type === "remote") await ref.read(updateProfileNotifierProvider(profile.id).notifier).updateProfile();
}

async function isFromWidget(ref: Reader, command: string): Promise<boolean> {
  const { channels } = ref.read(platformProvider);
  return (await channels.invoke(widgetChannel, "takeLink", command).catch(() => false)) === true;
}

/** The same link twice leaves the state as the first one set it. */
async function setToggle(ref: Reader, key: string, state: string | undefined) {
  const toggle = quickToggles.find((name) => name === key);
  if (!toggle || (state !== "on" && state !== "off")) return;
  const isOn = ref.read(quickToggleOn(toggle));
  if (isOn !== (state === "on")) await flipQuickToggle(ref, toggle);
}

async function setConnection(ref: Reader, isOn: boolean) {
  const status = await ref.read(connectionNotifierProvider.future);
  const connection = ref.read(connectionNotifierProvider.notifier);
  if (connection.isStoppingForGood || status instanceof Disconnected !== isOn) return;
  if (!isOn && ref.read(ConfigOptions.killSwitchHoldToStop)) return showStopHint(ref);
  await connection.toggleConnection();
}

function showStopHint(ref: Reader) {
  ref.read(inAppNotificationControllerProvider).showInfoToast(readTranslations(ref).pages.killSwitch.stopHint);
}
