import LinkIcon from "@mui/icons-material/LinkRounded";
import TelegramIcon from "@mui/icons-material/Telegram";
import Button from "@mui/material/Button";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { AdaptiveMenu } from "../../../core/widget/sheets/adaptive_menu.tsx";
import { useCopy } from "../../common/widget/use_copy.ts";
import { CopiedSwap } from "./copied_swap.tsx";

export interface ProxyLinks {
  readonly socks: string;
  readonly telegram: string;
}

/** Without links it can't be pressed. */
export function CopyLinkButton({ links }: { links: ProxyLinks | undefined }) {
  const t = useTranslations().dialogs.localProxy;
  const [isCopied, copy] = useCopy();
  const items = links && [
    { icon: <TelegramIcon sx={{ color: "#2AABEE" }} />, title: t.telegramLink, onTap: () => copy(links.telegram) },
    { icon: <LinkIcon />, title: t.fullLink, onTap: () => copy(links.socks) },
  ];
  return (
    <AdaptiveMenu
      items={items ?? []}
      builder={(toggle, isOpen) => (
        <Button disabled={!links} onClick={toggle} aria-haspopup="menu" aria-expanded={isOpen}>
          <CopiedSwap label={t.copyLink} isCopied={isCopied} />
        </Button>
      )}
    />
  );
}
