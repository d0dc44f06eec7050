import Box from "@mui/material/Box";
import type { ReactNode } from "react";

interface Detail {
  readonly title?: string;
  readonly text: string;
  readonly picture?: ReactNode;
}

const most = 6;

/** The first of many short texts, and how many more there are. */
export function SettingDetailChips({ details }: { details: readonly Detail[] }) {
  const more = details.length - most;
  const shown = details.slice(0, most);
  return (
    <Box component="span" sx={{ display: "flex", flexWrap: "wrap", gap: 0.5, pt: 0.5 }}>
      {(more > 0 ? [...shown, { text: `+${more}` }] : shown).map(({ title, text, picture }, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: short forms of different texts may be the same
        <Box key={index} component="span" sx={chip}>
          {title && (
            <>
              <bdi>{title}</bdi>:{" "}
            </>
          )}
          {picture && (
            <Box component="span" sx={{ display: "inline-block", mr: 0.5, verticalAlign: "middle" }}>
              {picture}
            </Box>
          )}
          <bdi>{text}</bdi>
        </Box>
      ))}
    </Box>
  );
}

const chip = {
  minWidth: 0,
  px: 1.25,
  py: 0.5,
  borderRadius: 3,
  bgcolor: "surfaceContainerHighest",
  color: "onSurfaceVariant",
  typography: "labelMedium",
  overflowWrap: "anywhere",
};
