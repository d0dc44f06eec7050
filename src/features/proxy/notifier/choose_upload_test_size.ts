/*
 * Lets the user choose the amount of data for a speed test from a fixed list, and stores the
 * choice as a setting.
 */
import { readTranslations } from "../../../core/localization/translations_provider.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import type { Reader } from "../../../core/state/ref.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";

const sizes = [1, 5, 10, 50];

/** Asks how many megabytes a speed test sends. */
export async function chooseUploadTestSize(ref: Reader): Promise<void> {
  const { uploadTestSize, megabytes } = readTranslations(ref).pages.settings.general;
  const size = await ref.read(dialogNotifierProvider).showSettingRadio({
    title: uploadTestSize,
    options: sizes,
    selected: ref.read(ConfigOptions.uploadTestSize),
    defaultOption: 1,
    labels: Object.fromEntries(sizes.map((n) => [n, megabytes({ n })])),
  });
  // Without a choice the stored size stays as it is.
  if (size !== undefined) await ref.read(ConfigOptions.uploadTestSize.notifier).update(size);
}
