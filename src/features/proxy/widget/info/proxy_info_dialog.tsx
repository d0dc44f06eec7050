import ChecklistIcon from "@mui/icons-material/ChecklistRounded";
import EditIcon from "@mui/icons-material/EditRounded";
import ShareIcon from "@mui/icons-material/ShareRounded";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import IconButton from "@mui/material/IconButton";
import { useTranslations } from "../../../../core/localization/use_translations.ts";
import { appLogger } from "../../../../core/logger/logger.ts";
import { inAppNotificationControllerProvider } from "../../../../core/notification/in_app_notification_controller.ts";
import { dialogNotifierProvider } from "../../../../core/router/dialog/dialog_notifier.ts";
import { useRouter } from "../../../../core/router/go_router_notifer.ts";
import type { Close } from "../../../../core/router/overlays.ts";
import { useContainer, useWatch } from "../../../../core/state/react.tsx";
import { useMutation } from "../../../../core/utils/async/use_mutation.ts";
import { AlertDialog } from "../../../../core/widget/sheets/alert_dialog.tsx";
import type { OutboundInfo } from "../../../../korvanecore/generated/kcore/outbounds_pb.ts";
import { baseTag } from "../../../../singbox/model/outbound_tags.ts";
import { PinProxyRow } from "../../keep_top/pin_proxy_row.tsx";
import { OutboundInfoCard } from "../../model/outbound_info_card.ts";
import { mainOutboundsNotifierProvider } from "../../notifier/main_outbounds_notifier.ts";
import { proxiesOverviewNotifierProvider } from "../../notifier/proxies_overview_notifier.ts";
import {
  copyToProfile,
  isActiveProfileOpenProvider,
  isServer,
  isShareable,
  readSingleProxy,
} from "../../notifier/single_proxy.ts";
import { OutboundInfoWidget } from "./outbound_info_widget.tsx";
import { ProxyInfoHeader } from "./proxy_info_header.tsx";
import { PsiphonCountry } from "./psiphon_country.tsx";

const logger = appLogger("ProxyInfoDialog");

/** All that is known about one outbound, as it changes, and what can be done with it. */
export default function ProxyInfoDialog({
  read,
  close,
}: {
  tag: string;
  read: () => OutboundInfo;
  close: Close<void>;
}) {
  const { common } = useTranslations();
  const outbound = useLiveOutbound(read());
  const isOpen = useWatch(isActiveProfileOpenProvider);
  const isOwn = isOpen && isShareable(outbound);
  return (
    <AlertDialog
      title={<ProxyInfoHeader outbound={outbound} />}
      actions={
        <>
          {isServer(outbound) && <ServicesButton outbound={outbound} />}
          {isOwn && (
            <>
              <EditButton outbound={outbound} onCopied={close} />
              <ShareButton outbound={outbound} />
            </>
          )}
          <Box sx={{ flexGrow: 1 }} />
          <Button onClick={() => close()}>{common.close}</Button>
        </>
      }
    >
      <Box sx={{ display: "grid", gap: 2, width: 440, maxWidth: "100%" }}>
        <OutboundInfoWidget outbound={outbound} />
        <PsiphonCountry outbound={outbound} />
        {isOwn && <PinProxyRow tag={outbound.tag} />}
      </Box>
    </AlertDialog>
  );
}

/** Redraws only when this outbound changes, not for each of the thousands around it. */
function useLiveOutbound(opened: OutboundInfo): OutboundInfo {
  const isSame = (other: OutboundInfo | undefined) => other?.tag === opened.tag;
  const listed = useWatch(proxiesOverviewNotifierProvider, ({ value }) => value?.items.find(isSame));
  const inUse = useWatch(mainOutboundsNotifierProvider, ({ value }) =>
    [value?.chainHop, ...(value?.items ?? []).flatMap(({ items }) => items)].find(isSame),
  );
  return listed ?? inUse ?? opened;
}

function ServicesButton({ outbound }: { outbound: OutboundInfo }) {
  const t = useTranslations();
  const app = useContainer();
  const checked = { name: OutboundInfoCard.ownName(outbound, t), tag: outbound.tag };
  const open = () =>
    app.read(dialogNotifierProvider)._show(() => import("../../service_check/service_check_dialog.tsx"), checked);
  return (
    <IconButton aria-label={t.dialogs.proxyInfo.services} onClick={open}>
      <ChecklistIcon />
    </IconButton>
  );
}

/** A subscription replaces its proxies with every update, so a copy is edited. */
function EditButton({ outbound, onCopied }: { outbound: OutboundInfo; onCopied: () => void }) {
  const { edit, editTitle, editMsg, editConfirm, failed, savedAsProfile } = useTranslations().pages.proxies.single;
  const app = useContainer();
  const router = useRouter();
  const name = nameOf(outbound);
  const copying = useMutation({
    onFailure(error) {
      logger.warning(`copying proxy [${outbound.tag}] to a profile failed`, error);
      app.read(inAppNotificationControllerProvider).showErrorToast(failed);
    },
  });
  const copy = async () => {
    const question = { icon: <EditIcon />, title: editTitle, message: editMsg({ name }), positiveBtnTxt: editConfirm };
    if (!(await app.read(dialogNotifierProvider).showConfirmation(question))) return;
    copying.start(async () => {
      const id = await copyToProfile(app, outbound, name);
      onCopied();
      app.read(inAppNotificationControllerProvider).showSuccessToast(savedAsProfile({ name }));
      router.go("profileDetails", { id });
    });
  };
  return (
    <IconButton aria-label={edit} loading={copying.state.kind === "inProgress"} onClick={copy}>
      <EditIcon />
    </IconButton>
  );
}

function ShareButton({ outbound }: { outbound: OutboundInfo }) {
  const { share } = useTranslations().pages.proxies.single;
  const app = useContainer();
  const open = () =>
    app.read(dialogNotifierProvider).showShareProxy(nameOf(outbound), () => readSingleProxy(app, outbound));
  return (
    <IconButton aria-label={share} onClick={open}>
      <ShareIcon />
    </IconButton>
  );
}

const nameOf = ({ tag, tagDisplay }: OutboundInfo) => baseTag(tagDisplay || tag);
