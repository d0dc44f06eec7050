import Box from "@mui/material/Box";
import { OptionRow } from "../../../core/widget/option_row.tsx";
import type { ProfileEntity } from "../model/profile_entity.ts";

interface Props {
  profiles: readonly { readonly profile: ProfileEntity; readonly reason: string }[];
  /** The ids of those that the user wants to keep. */
  kept: readonly string[];
  onChange: (kept: readonly string[]) => void;
  disabled?: boolean;
}

/** Profiles that are deleted unless the user takes off their ticks. */
export function ProfilesToDelete({ profiles, kept, onChange, disabled }: Props) {
  return (
    <Box sx={{ "& .MuiListItemText-secondary": { color: "error.main" } }}>
      {profiles.map(({ profile: { id, name }, reason }) => {
        const isKept = kept.includes(id);
        return (
          <OptionRow
            key={id}
            kind="checkbox"
            label={name}
            detail={reason}
            checked={!isKept}
            disabled={disabled}
            onClick={() => onChange(isKept ? kept.filter((other) => other !== id) : [...kept, id])}
          />
        );
      })}
    </Box>
  );
}
