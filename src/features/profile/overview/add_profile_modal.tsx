import Box from "@mui/material/Box";
import { useEffect, useRef } from "react";
import type { PickedFile } from "../../../core/platform/device.ts";
import type { Close } from "../../../core/router/overlays.ts";
import { useContainer, useListen, useWatch } from "../../../core/state/react.tsx";
import { isAndroidTvProvider } from "../../../core/utils/device/is_android_tv.ts";
import { readClipboard } from "../notifier/add_from_device.ts";
import { addInTurn, addProfileNotifierProvider } from "../notifier/add_profile_notifier.ts";
import { addProfilePageNotifierProvider } from "../notifier/add_profile_page_notifier.ts";
import { freeSwitchNotifierProvider } from "../notifier/free_switch_notifier.ts";
import { phoneImportPromptProvider } from "../phone_import/phone_import_prompt.ts";
import { AddProfileManual } from "../widget/add/add_profile_manual.tsx";
import { AddProfileOptions } from "../widget/add/add_profile_options.tsx";
import { ProfileLoading } from "../widget/add/profile_loading.tsx";

interface Props {
  /** What to add at once, or after the add that is running: the clipboard's text, a link or files. */
  paste?: boolean | undefined;
  url?: string | undefined;
  files?: readonly PickedFile[] | undefined;
  close: Close<void>;
}

/** Every way to add a profile. It stays open until one is added. */
export default function AddProfileModal({ paste, url, files, close }: Props) {
  const app = useContainer();
  const isTv = useWatch(isAndroidTvProvider, ({ value = false }) => value);
  const isAdding = useWatch(addProfileNotifierProvider, ({ kind }) => kind === "loading");
  const page = useWatch(addProfilePageNotifierProvider);
  const isFree = useWatch(freeSwitchNotifierProvider); // here, so that it outlives a look at another page
  useWatch(phoneImportPromptProvider); // it takes links from phones while the sheet is open

  // Until the sheet's own add has started, a success is that of another one.
  const isWaiting = useRef(Boolean(paste || url !== undefined || files));
  useListen(addProfileNotifierProvider, (_, { kind, value }) => {
    if (kind === "data" && value && !isWaiting.current) close();
  });
  useEffect(() => {
    if (!isWaiting.current) return;
    const addGiven = async () => {
      const text = paste ? await readClipboard(app) : url;
      await addInTurn(app, (adder) => {
        isWaiting.current = false;
        return text === undefined ? adder.addFiles(files ?? []) : adder.addClipboard(text);
      });
    };
    const timer = setTimeout(addGiven, 200); // once the sheet has come up
    return () => clearTimeout(timer);
  }, [app, paste, url, files]);

  return (
    <>
      {isAdding && <ProfileLoading />}
      <Box hidden={isAdding} data-wide>
        {page === "manual" ? <AddProfileManual /> : <AddProfileOptions isFree={isFree} isTv={isTv} />}
      </Box>
    </>
  );
}
