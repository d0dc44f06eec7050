/*
 * Offers a newer version and opens its address when the user accepts. The dialog has no answer to
 * give: ignoring, postponing and updating all close it without a value, and canIgnore changes only
 * a label. The dismiss button has the initial focus, so Enter alone doesn't start an update.
 */
import Button from "@mui/material/Button";
import type { RemoteVersionEntity } from "../../../features/app_update/model/app_update_state.ts";
import { appUpdaterProvider } from "../../../features/app_update/notifier/app_updater.ts";
import { UpdateOffer } from "../../../features/app_update/widget/update_offer.tsx";
import { useTranslations } from "../../localization/use_translations.ts";
import { useWatch } from "../../state/react.tsx";
import { uriUtilsProvider } from "../../utils/device/uri_utils.ts";
import type { Close } from "../overlays.ts";

export interface NewVersionProps {
  readonly currentVersion: string;
  readonly newVersion: RemoteVersionEntity;
  /** True for an automatic offer, whose dismiss button says "Ignore" instead of "Later". */
  readonly canIgnore: boolean;
}

type Props = NewVersionProps & { close: Close<void> };

export default function NewVersionDialog({ currentVersion, newVersion, canIgnore, close }: Props) {
  const { common, dialogs } = useTranslations();
  const uris = useWatch(uriUtilsProvider);
  // The update button is enabled only while the updater is idle.
  const isIdle = useWatch(appUpdaterProvider, ({ kind }) => kind === "idle");
  const update = async () => {
    // Closes only after a successful launch; otherwise the offer stays open and the user can try
    // again.
    if (await uris.tryLaunch(newVersion.url)) close();
  };
  return (
    <UpdateOffer
      currentVersion={currentVersion}
      newVersion={newVersion.version}
      actions={
        <>
          <Button autoFocus onClick={() => close()}>
            {canIgnore ? common.ignore : common.later}
          </Button>
          <Button disabled={!isIdle} onClick={update}>
            {dialogs.newVersion.updateNow}
          </Button>
        </>
      }
    />
  );
}
