import Box from "@mui/material/Box";
import { useState } from "react";
import { localePreferencesProvider } from "../../../core/localization/locale_preferences.ts";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import type { ProviderContainer } from "../../../core/state/container.ts";
import { useContainer } from "../../../core/state/react.tsx";
import { failure } from "../../../core/utils/result.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { SubscriptionPreferences } from "../data/subscription_preferences.ts";
import type { Shared } from "./share_profile_dialog.tsx";
import { SharedTextView } from "./shared_text_view.tsx";
import { defaultDisguiseLang, type StealthOptions } from "./stealth_options.ts";
import { StealthPanel } from "./stealth_panel.tsx";
import { useShareResult } from "./use_share_result.ts";

interface Props extends Pick<Shared, "kind" | "name"> {
  /** None while it is being made, null when that failed. */
  source: string | null | undefined;
}

/** Lets the user choose how to share a text, and shows what becomes of it. */
export function StealthShare({ kind, name, source }: Props) {
  const { share } = useTranslations().pages.profiles;
  const { configHint } = useTranslations().pages.proxies.single;
  const app = useContainer();
  const [options, setOptions] = useState(() => startOptions(app));
  const { result, isCurrent } = useShareResult(source ?? undefined, options);
  const notes = {
    link: share.mode.linkOnly,
    encrypted: share.mode.noLockEncrypted,
    profile: undefined,
    proxy: configHint,
  };
  return (
    <Box sx={sides}>
      <StealthPanel
        options={options}
        onChange={(change) => setOptions((now) => ({ ...now, ...change }))}
        lengths={result?.lengths ?? new Map()}
        config={kind === "profile" || kind === "proxy" ? (source ?? "") : undefined}
        isReadable={kind !== "encrypted"}
        note={notes[kind]}
      />
      <SharedTextView
        name={name}
        shared={source === null ? failure(share.configFailed) : result?.shared}
        method={options.method}
        isBusy={source !== null && !isCurrent}
      />
    </Box>
  );
}

const startOptions = (app: ProviderContainer): StealthOptions => ({
  lock: "none",
  lockPassword: "",
  method: "letters",
  lang: defaultDisguiseLang(app.read(localePreferencesProvider), app.read(ConfigOptions.region)),
  carriers: { zwc: "", stealth: "", "mini.before": "", "mini.after": "" },
  opening: "none",
  deviceId: app.read(SubscriptionPreferences.hwid),
  openPassword: "",
});

/** Beside each other where there is room. */
const sides = {
  display: "grid",
  gap: 3,
  alignItems: "start",
  "& > *": { minWidth: 0 },
  "@media (min-width: 720px)": {
    gridTemplateColumns: "11fr 9fr",
    "& > :last-child": { position: "sticky", top: 0 }, // in sight while the user tries the options
  },
};
