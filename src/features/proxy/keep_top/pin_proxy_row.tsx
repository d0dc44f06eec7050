/*
 * Offers a switch that pins one proxy of the active profile. Its position is read from the
 * profile, and a change goes through the keep-top notifier, so the row shows the new state when
 * the watched profile has changed.
 */
import PinIcon from "@mui/icons-material/PushPinOutlined";
import Box from "@mui/material/Box";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { useContainer, useWatch } from "../../../core/state/react.tsx";
import { useMutation } from "../../../core/utils/async/use_mutation.ts";
import { SettingRow } from "../../../core/widget/lists/setting_row.tsx";
import { activeProfileProvider } from "../../profile/data/active_profile.ts";
import { keepTopNotifierProvider } from "./keep_top_notifier.ts";
import { KeepTopProfile } from "./keep_top_profile.ts";

/** Keeps a proxy awake whatever its delay; nothing for a profile whose proxies never sleep by themselves. */
export function PinProxyRow({ tag }: { tag: string }) {
  const { keepLoaded, keepLoadedBody } = useTranslations().dialogs.proxyInfo;
  // The container is used to look up the notifier at the moment of a change, without watching it.
  const app = useContainer();
  const profile = useWatch(activeProfileProvider, ({ value }) => value);
  // Disables the switch while a change is being saved, so a second one can't start from the same
  // `profile`.
  const saving = useMutation();
  // Has to stay below the hooks, which React needs in the same order on each render. It also
  // covers the time before a profile is loaded.
  if (!profile || !KeepTopProfile.keepsTop(profile)) return null;
  return (
    <Box sx={{ mx: -2, "& > *": { borderRadius: 3 } }}>
      <SettingRow
        kind="switch"
        icon={<PinIcon />}
        title={keepLoaded}
        subtitle={keepLoadedBody}
        disabled={saving.state.kind === "inProgress"}
        checked={KeepTopProfile.isPinned(profile, tag)}
        onChange={(isPinned) =>
          saving.start(() => app.read(keepTopNotifierProvider.notifier).setPinned(profile, tag, isPinned))
        }
      />
    </Box>
  );
}
