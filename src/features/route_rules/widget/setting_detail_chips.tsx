import Box from "@mui/material/Box";
import { type ReactNode, type Ref, type UIEvent, useState } from "react";

interface Props {
  details: readonly { readonly title?: string; readonly text: string; readonly picture?: ReactNode }[];
  ref?: Ref<HTMLElement>;
  sx?: object;
}

/** More than fit on a screen. */
const batch = 50;

/** Short texts in one line that scrolls. There may be thousands, which are drawn as they are reached. */
export function SettingDetailChips({ details, ref, sx }: Props) {
  const [drawn, setDrawn] = useState(batch);
  const drawMore = ({ currentTarget: { scrollLeft, scrollWidth, clientWidth } }: UIEvent) => {
    const left = scrollWidth - clientWidth - Math.abs(scrollLeft); // below 0 where one reads from right to left
    if (left < clientWidth && drawn < details.length) setDrawn(drawn + batch);
  };
  return (
    <Box component="span" ref={ref} onScroll={drawMore} sx={{ ...strip, ...sx }}>
      {details.slice(0, drawn).map(({ title, text, picture }, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: short forms of different texts may be the same
        <span key={index}>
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
        </span>
      ))}
    </Box>
  );
}

const strip = {
  display: "flex",
  gap: 1,
  pt: 0.5,
  overflowX: "auto",
  "&::-webkit-scrollbar": { display: "none" },
  "& > *": {
    flex: "none",
    px: 1.25,
    py: 0.5,
    borderRadius: 3,
    bgcolor: "surfaceContainerHighest",
    color: "onSurfaceVariant",
    typography: "labelMedium",
  },
};
