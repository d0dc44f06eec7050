/*
 * Shares a file through the system, or on Android TV shows a dialog from which a phone can
 * download it. Either way the caller learns whether it worked, but on a TV only after the dialog
 * has closed.
 */
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import type { Reader } from "../../../core/state/ref.ts";
import { isAndroidTvProvider } from "../../../core/utils/device/is_android_tv.ts";
import { uriUtilsProvider } from "../../../core/utils/device/uri_utils.ts";

/** Hands one of the app's files to the user; whether it went through. */
export async function saveFileAs(ref: Reader, path: string): Promise<boolean> {
  if (!(await ref.read(isAndroidTvProvider.future))) return ref.read(uriUtilsProvider).tryShareFile(path);
  // Stays true once a download is done, however the dialog is closed afterwards. Closing it
  // without one gives false.
  let isDownloaded = false;
  const onDownloaded = () => {
    isDownloaded = true;
  };
  // Loaded on demand, so other devices never fetch the dialog's code.
  const dialog = () => import("../widget/download_to_phone_dialog.tsx");
  await ref.read(dialogNotifierProvider)._show(dialog, { path, onDownloaded });
  return isDownloaded;
}
