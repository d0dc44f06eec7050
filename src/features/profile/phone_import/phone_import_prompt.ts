import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import { provider } from "../../../core/state/provider.ts";
import { TaskQueue } from "../../../core/utils/async/task_queue.ts";
import { isAndroidTvProvider } from "../../../core/utils/device/is_android_tv.ts";
import { addInTurn } from "../notifier/add_profile_notifier.ts";
import { phoneImportProvider } from "./phone_import.ts";
import type { PhoneEntry } from "./phone_import_server.ts";

/**
 * On a TV, asks about each link from a phone, one after another, and adds those that the user wants. What has arrived
 * is asked about even when nobody watches any more: the first profile that is added closes the sheet.
 */
export const phoneImportPromptProvider = provider(
  (ref) => {
    if (!ref.watch(isAndroidTvProvider).value) return;
    const questions = new TaskQueue();
    const ask = async (entry: PhoneEntry) => {
      const question = () => import("./phone_entry_dialog.tsx");
      const isWanted = await ref.read(dialogNotifierProvider)._show(question, { entry });
      phoneImport.handled(entry);
      if (isWanted) await addInTurn(ref, (adder) => adder.addClipboard(entry.link));
    };
    const phoneImport = ref.read(phoneImportProvider.notifier);
    ref.listen(phoneImportProvider, (previous, { value }) => {
      const asked = previous?.value?.entries ?? [];
      for (const entry of value?.entries ?? []) if (!asked.includes(entry)) void questions.run(() => ask(entry));
    });
  },
  { disposeDelay: 0 },
);
