/*
 * Puts together the dialog in which proxies are picked: controls, list and a footer with the
 * answer. It makes one notifier for its lifetime, watches its state and hands both to the parts,
 * which change things through the notifier alone. The window's size decides whether the parts are
 * stacked or stand side by side. Confirming closes with the chosen tags, cancelling closes without
 * a value, and unmounting tells the notifier to leave.
 */
import CheckIcon from "@mui/icons-material/CheckRounded";
import Box from "@mui/material/Box";
import Button from "@mui/material/Button";
import Typography from "@mui/material/Typography";
import { type ReactNode, useEffect, useState } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import type { Close } from "../../../core/router/overlays.ts";
import { useWatch } from "../../../core/state/react.tsx";
import { FocusScope } from "../../../core/widget/focus/focus_scope.ts";
import { useFocusHop } from "../../../core/widget/focus/use_focus_hop.ts";
import { useWindowSize } from "../../../core/widget/window_size.ts";
import type { ProfileEntity } from "../../profile/model/profile_entity.ts";
import type { ProfileProxy } from "../../profile/model/profile_proxy.ts";
import { CandidateList } from "./candidate_list.tsx";
import { ChosenTray } from "./chosen_tray.tsx";
import { keepTagsNotifierProvider } from "./keep_tags_notifier.ts";
import { PickControls } from "./pick_controls.tsx";
import { TestButtons } from "./test_buttons.tsx";

interface Props {
  profile: ProfileEntity;
  proxies: readonly ProfileProxy[];
  close: Close<readonly string[]>;
}

/** Lets the user choose the proxies of a profile that alone run from then on. */
export default function KeepTagsDialog({ profile, proxies, close }: Props) {
  const { common, dialogs } = useTranslations();
  // Made once, because each call gives a new provider with a fresh notifier: called on every
  // render, it would lose what the user picked. Later values of the two props are therefore not
  // taken up.
  const [provider] = useState(() => keepTagsNotifierProvider(profile, proxies));
  const state = useWatch(provider);
  const picker = useWatch(provider.notifier);
  // Runs on unmount, so it covers every way out of the dialog, the confirmed one too: speed tests
  // stop and the woken proxies are put back unless an answer was stored.
  useEffect(() => () => picker.leave(), [picker]);
  // In a window that is short but wide, as a TV's, little of the list would be seen below the controls.
  const { width, height } = useWindowSize();
  // A window of 960 × 540 gets the panes side by side. One of 1280 × 800 is too high for that and
  // gets the stacked layout with two columns.
  const isBeside = width >= 700 && height <= 760;
  // Side by side, the list has just 6 of 11 parts of the width, about 380 of 700 pixels, so it
  // stays at one column.
  const hasTwoColumns = width >= 656 && !isBeside;

  const controls = <PickControls state={state} picker={picker} />;
  const list = (
    <>
      {state.shown.length === 0 && (
        <Typography color="textSecondary" sx={{ m: "auto", p: 3 }}>
          {dialogs.keepTags.noMatch}
        </Typography>
      )}
      <CandidateList state={state} picker={picker} columns={hasTwoColumns ? 2 : 1} />
      {state.isLive && <TestButtons state={state} picker={picker} />}
    </>
  );
  // Counts the chosen ones whether or not the filter shows them. At zero the button is disabled,
  // so the dialog can't answer with an empty list.
  const { size } = state.chosen;
  const footer = (
    <Box sx={{ display: "grid", gridTemplateColumns: "minmax(0, 1fr)", gap: 1.5, p: 2 }}>
      <ChosenTray state={state} picker={picker} hasHint={!isBeside} />
      <Box sx={{ display: "flex", flexWrap: "wrap", justifyContent: "end", gap: 1 }}>
        <Button onClick={() => close()}>{common.cancel}</Button>
        <Button
          variant="contained"
          startIcon={<CheckIcon />}
          disabled={size === 0}
          onClick={() => close(picker.confirm())}
        >
          {dialogs.keepTags.run({ n: size })}
        </Button>
      </Box>
    </Box>
  );
  // Otherwise controls and list share one scroller, and the footer stays below it, always in
  // reach.
  if (isBeside) return <Beside controls={controls} list={list} footer={footer} />;
  return (
    <Box sx={{ ...column, flex: 1 }}>
      <Box sx={{ ...scroller, scrollPaddingTop: "72px" /* below the search */ }}>
        {controls}
        {list}
      </Box>
      {footer}
    </Box>
  );
}

/** A remote control needn't pass thousands of rows to get from the list to the buttons. */
function Beside({ controls, list, footer }: Readonly<Record<"controls" | "list" | "footer", ReactNode>>) {
  // Both scopes are made once, so that the refs of the panes and the hop between them keep to the
  // same objects from render to render.
  const [side] = useState(() => new FocusScope());
  const [main] = useState(() => new FocusScope());
  const frame = useFocusHop("horizontal", side, main);
  return (
    <Box ref={frame} sx={{ flex: 1, minHeight: 0, display: "grid", grid: "minmax(0, 1fr) / 5fr 6fr" }}>
      <Box ref={side.ref} data-focus-scope sx={column}>
        <Box sx={scroller}>{controls}</Box>
        {footer}
      </Box>
      <Box ref={main.ref} data-focus-scope sx={{ ...scroller, pl: 0, pt: 2 }}>
        {list}
      </Box>
    </Box>
  );
}

/**
 * Without the zero minimum a flex or grid child won't get smaller than its content, and a long
 * list would push the footer out instead of scrolling.
 */
const column = { display: "flex", flexDirection: "column", minWidth: 0, minHeight: 0 };
const scroller = { ...column, flex: 1, gap: 1.5, px: 2, overflowY: "auto" };
