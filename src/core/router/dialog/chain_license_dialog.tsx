import Button from "@mui/material/Button";
import { Fragment } from "react";
import type { ChainMode } from "../../../singbox/model/chain_mode.ts";
import { useTranslations } from "../../localization/use_translations.ts";
import { AlertDialog } from "../../widget/sheets/alert_dialog.tsx";
import { OutsideLink } from "../../widget/text/outside_link.tsx";
import type { Close } from "../overlays.ts";

const warpPages = "https://www.cloudflare.com/application";
const psiphonPages = "https://psiphon.ca/en";

type Props = { engine: ChainMode; close: Close<boolean> };

/** Asks the user to accept the terms of the service behind a chain hop. The caller stores the consent. */
export default function ChainLicenseDialog({ engine, close }: Props) {
  const { common, dialogs } = useTranslations();
  const [texts, terms, policy] =
    engine === "warp"
      ? [dialogs.warpLicense, `${warpPages}/terms/`, `${warpPages}/privacypolicy/`]
      : [dialogs.psiphonLicense, `${psiphonPages}/license.html`, `${psiphonPages}/privacy.html`];
  const description = texts.description({
    tos: (words) => <OutsideLink uri={terms}>{words}</OutsideLink>,
    privacy: (words) => <OutsideLink uri={policy}>{words}</OutsideLink>,
  });
  return (
    <AlertDialog
      title={texts.title}
      actions={
        <>
          <Button onClick={() => close(false)}>{common.decline}</Button>
          <Button onClick={() => close(true)}>{common.agree}</Button>
        </>
      }
    >
      {description.map((part, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the parts of a sentence stay in their order
        <Fragment key={index}>{part}</Fragment>
      ))}
    </AlertDialog>
  );
}
