import Box from "@mui/material/Box";
import { useState } from "react";
import { OptionRow } from "../../../core/widget/lists/option_row.tsx";
import type { ProfileEntity } from "../model/profile_entity.ts";

interface Props {
  profiles: readonly { readonly profile: ProfileEntity; readonly reason: string }[];
  /** The ids of those that the user wants to keep. */
  kept: readonly string[];
  onChange: (kept: readonly string[]) => void;
  disabled?: boolean;
}

/** The ids of the unticked profiles. Those that only the network keeps from working begin among them. */
export function useKept(offered: readonly { readonly profile: ProfileEntity; readonly isNetworkProblem?: boolean }[]) {
  return useState<readonly string[]>(() =>
    offered.filter(({ isNetworkProblem }) => isNetworkProblem).map(({ profile }) => profile.id),
  );
}

/** Profiles of which the ticked ones are deleted. */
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
