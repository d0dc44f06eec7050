/*
 * Shows a provider's terms as Markdown and answers true to continue or false to cancel. The text
 * passes through joinLinks first, because Markdown doesn't read a link whose address is set apart
 * by a space.
 */
import Button from "@mui/material/Button";
import { useTranslations } from "../../localization/use_translations.ts";
import { AlertDialog } from "../../widget/sheets/alert_dialog.tsx";
import { MarkdownText } from "../../widget/text/markdown_text.tsx";
import type { Close } from "../overlays.ts";

export interface FreeProfileConsentProps {
  readonly title: string;
  /** Markdown from the profile's provider. */
  readonly consent: string;
}

type Props = FreeProfileConsentProps & { close: Close<boolean> };

/**
 * Only a bracket followed by an http or https address is joined, so "[1] (see below)" keeps its
 * space.
 */
export default function FreeProfileConsentDialog({ title, consent, close }: Props) {
  const { common } = useTranslations();
  return (
    <AlertDialog
      title={title}
      actions={
        <>
          <Button onClick={() => close(false)}>{common.cancel}</Button>
          <Button onClick={() => close(true)}>{common.kContinue}</Button>
        </>
      }
    >
      <MarkdownText>{joinLinks(consent)}</MarkdownText>
    </AlertDialog>
  );
}

/** Repairs Markdown links: many providers write a space between a link's text and its address. */
const joinLinks = (markdown: string) => markdown.replace(/\]\s+(?=\(https?:\/\/)/g, "]");
