import { useTranslations } from "../../../core/localization/use_translations.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import { useContainer } from "../../../core/state/react.tsx";
import { useBack } from "../../../core/widget/focus/back.ts";

/** Asks before a page is left with changes that nothing would keep. */
export function useDiscardQuestion(isChanged: () => boolean, leave: () => void): void {
  const { common, pages } = useTranslations();
  const app = useContainer();
  const { discardTitle: title, discardBody: message } = pages.configEditor;
  useBack(async () => {
    const question = { title, message, positiveBtnTxt: common.discard };
    if (!isChanged() || (await app.read(dialogNotifierProvider).showConfirmation(question))) leave();
  });
}
