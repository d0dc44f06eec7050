import Box from "@mui/material/Box";
import { useEffect, useRef } from "react";
import type { PickedFile } from "../../../core/platform/device.ts";
import type { Close } from "../../../core/router/overlays.ts";
import { useContainer, useListen, useWatch } from "../../../core/state/react.tsx";
import { isAndroidTvProvider } from "../../../core/utils/is_android_tv.ts";
import { addFromClipboard } from "../notifier/add_from_device.ts";
import { addProfileNotifierProvider } from "../notifier/add_profile_notifier.ts";
import { addProfilePageNotifierProvider } from "../notifier/add_profile_page_notifier.ts";
import { freeSwitchNotifierProvider } from "../notifier/free_switch_notifier.ts";
import { phoneImportPromptProvider } from "../phone_import/phone_import_prompt.ts";
import { AddProfileManual } from "../widget/add_profile_manual.tsx";
import { AddProfileOptions } from "../widget/add_profile_options.tsx";
import { ProfileLoading } from "../widget/profile_loading.tsx";

interface Props {
  /** What to add at once: the clipboard's text, a link or files. */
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
  useListen(addProfileNotifierProvider, (_, { kind, value }) => kind === "data" && value && close());

  const atOnce = useRef(() => {
    const adder = app.read(addProfileNotifierProvider.notifier);
    if (paste) void addFromClipboard(app);
    else if (url !== undefined) void adder.addClipboard(url);
    else if (files) void adder.addFiles(files);
  });
  useEffect(() => {
    if (app.read(addProfileNotifierProvider).kind === "loading") return; // the sheet was opened again during an add
    const timer = setTimeout(atOnce.current, 200); // once the sheet has come up
    return () => clearTimeout(timer);
  }, [app]);

  return (
    <>
      {isAdding && <ProfileLoading />}
      <Box hidden={isAdding} data-wide>
        {page === "manual" ? <AddProfileManual /> : <AddProfileOptions isFree={isFree} isTv={isTv} />}
      </Box>
    </>
  );
}
