/*
 * Shows a profile's name, address, last update and quota, and passes on the choices that the user
 * makes. What is shown comes from the profile with its override laid over it, and each change goes
 * out through `onChoice` with just the field concerned. What belongs to a remote profile, such as
 * the address, the automatic updates and the quota, is left out for others.
 */
import DownloadIcon from "@mui/icons-material/DownloadRounded";
import HistoryIcon from "@mui/icons-material/HistoryRounded";
import LockIcon from "@mui/icons-material/LockRounded";
import TotalIcon from "@mui/icons-material/SwapVertRounded";
import TimerOffIcon from "@mui/icons-material/TimerOffRounded";
import UploadIcon from "@mui/icons-material/UploadRounded";
import Box from "@mui/material/Box";
import ListItem from "@mui/material/ListItem";
import ListItemIcon from "@mui/material/ListItemIcon";
import ListItemText from "@mui/material/ListItemText";
import Stack from "@mui/material/Stack";
import type { ReactNode } from "react";
import { useTranslations } from "../../../core/localization/use_translations.ts";
import { ByteFormatter } from "../../../core/utils/format/byte_formatter.ts";
import { DateTimeFormatter } from "../../../core/utils/format/date_time_formatter.ts";
import { CustomTextFormField } from "../../../core/widget/inputs/custom_text_form_field.tsx";
import { Section } from "../../../core/widget/lists/section.tsx";
import { withMaskedPassword } from "../credentials/link_credentials.ts";
import type { ProfileEntity } from "../model/profile_entity.ts";
import { isEncryptedLink } from "../model/profile_lock.ts";
import { SubscriptionInfo } from "../model/subscription_info.ts";
import type { UserOverride } from "../model/user_override.ts";
import { AutoUpdateChoices } from "../widget/updates/auto_update_choices.tsx";

interface Props {
  profile: ProfileEntity;
  /** Some values of its configuration are encrypted. */
  hasLockedFields: boolean;
  /**
   * Gets one field at a time, so the receiver must merge it with earlier choices instead of
   * replacing them.
   */
  onChoice: (choice: UserOverride) => void;
}

/** What there is to know about a profile and to choose for it, but for its configuration. */
export function ProfileForm({ profile, hasLockedFields, onChoice }: Props) {
  const t = useTranslations();
  const { form, lastUpdate } = t.pages.profileDetails;
  // Narrows the type once, so `url`, `options` and `subInfo` are only read where they exist.
  const remote = profile.type === "remote" ? profile : undefined;
  // The defaults stand in for undefined only: a name that was cleared is an empty string and stays
  // so, rather than falling back to the profile's own, and the page then doesn't save.
  const { name = profile.name, isAutoUpdateDisable = false, updateInterval } = profile.userOverride ?? {};
  // The address has its password masked, and is left out if the link is encrypted. The default
  // interval comes in milliseconds and is cut to whole hours: 5_400_000 gives 1, while a missing
  // one, or one under an hour, gives 0.
  return (
    <>
      <Section>
        <Box sx={{ p: 2 }}>
          <CustomTextFormField
            label={t.common.name}
            hint={form.nameHint}
            initialValue={name}
            onChange={(text) => onChoice({ name: text })}
            validator={(text) => (text ? null : form.emptyName)}
          />
        </Box>
        {remote && !isEncryptedLink(remote.url) && (
          <Fact title={t.common.url}>
            <bdi data-selectable>{withMaskedPassword(remote.url)}</bdi>
          </Fact>
        )}
        {hasLockedFields && <Fact icon={<LockIcon />}>{t.pages.profiles.protection.fieldsMsg}</Fact>}
      </Section>
      <Section>
        {remote && (
          <AutoUpdateChoices
            isDisabled={isAutoUpdateDisable}
            onDisable={(isDisabled) => onChoice({ isAutoUpdateDisable: isDisabled })}
            hours={updateInterval}
            defaultHours={Math.trunc((remote.options?.updateInterval ?? 0) / 3_600_000)}
            onHours={(hours) => onChoice({ updateInterval: hours })}
          />
        )}
        <Fact icon={<HistoryIcon />} title={lastUpdate}>
          {DateTimeFormatter.format(profile.lastUpdate, t)}
        </Fact>
        {remote?.subInfo && <Quota subInfo={remote.subInfo} />}
      </Section>
    </>
  );
}

/**
 * `anywhere` lets a long address without spaces wrap instead of running out of the row.
 */
function Fact({ icon, title, children }: { icon?: ReactNode; title?: string; children: ReactNode }) {
  return (
    <ListItem component="div" sx={{ gap: 2 }}>
      {icon && <ListItemIcon>{icon}</ListItemIcon>}
      <ListItemText primary={title} secondary={children} sx={{ overflowWrap: "anywhere" }} />
    </ListItem>
  );
}

/**
 * Total and expiry can both be without a limit, and then show a sign or words in place of a size
 * or a date.
 */
function Quota({ subInfo: { upload, download, total, expire } }: { subInfo: SubscriptionInfo }) {
  const t = useTranslations();
  const labels = t.components.subscriptionInfo;
  // Any time at or past `never` counts as no expiry, not just that exact value.
  const isEndless = expire >= SubscriptionInfo.never;
  return (
    <Box sx={{ display: "grid", gap: 1, px: 2, py: 1.5, typography: "bodySmall", color: "onSurfaceVariant" }}>
      <Stack direction="row" sx={{ flexWrap: "wrap", columnGap: 3, rowGap: 1 }}>
        <Figure icon={<UploadIcon titleAccess={labels.upload} />}>{ByteFormatter.size(upload)}</Figure>
        <Figure icon={<DownloadIcon titleAccess={labels.download} />}>{ByteFormatter.size(download)}</Figure>
        <Figure icon={<TotalIcon titleAccess={labels.total} />}>
          {ByteFormatter.isInfinitSize(total) ? "∞" : ByteFormatter.size(total)}
        </Figure>
      </Stack>
      <Figure icon={<TimerOffIcon titleAccess={labels.expireDate} />}>
        {isEndless ? labels.remainingUnlimited : DateTimeFormatter.format(expire, t)}
      </Figure>
    </Box>
  );
}

/**
 * `bdi` isolates the text, so that a number and its unit keep their order within a right-to-left
 * language.
 */
function Figure({ icon, children }: { icon: ReactNode; children: string }) {
  return (
    <Box sx={{ display: "flex", alignItems: "center", gap: 0.5, "& svg": { fontSize: 16 } }}>
      {icon}
      <bdi>{children}</bdi>
    </Box>
  );
}
