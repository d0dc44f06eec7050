import Box from "@mui/material/Box";
import ButtonBase from "@mui/material/ButtonBase";
import Typography from "@mui/material/Typography";
import type { ReactNode } from "react";
import { useCopy } from "../../common/widget/use_copy.ts";
import { CopiedSwap } from "./copied_swap.tsx";

interface Props {
  label: string;
  /** None while it is still to come. */
  text: string | undefined;
  /** How the text is shown; as it is when left out. */
  children?: ReactNode;
  /** An icon button beside it. */
  action?: ReactNode;
  isWide?: boolean;
}

/** A value that a tap copies. */
export function CopyTile({ label, text, children = text, action, isWide }: Props) {
  const [isCopied, copy] = useCopy();
  return (
    <Box sx={{ ...tile, flex: isWide ? "1 1 0" : "0 1 auto" }}>
      <ButtonBase
        disabled={text === undefined}
        onClick={() => text !== undefined && copy(text)}
        sx={{ ...value, pr: action ? 0.5 : 1.5 }}
      >
        <Typography variant="labelMedium" component="span" color="textSecondary">
          <CopiedSwap label={label} isCopied={isCopied} />
        </Typography>
        <Typography component="span" noWrap dir="ltr" sx={{ maxWidth: "100%" }}>
          {children}
        </Typography>
      </ButtonBase>
      {action}
    </Box>
  );
}

const tile = {
  display: "flex",
  alignItems: "center",
  minWidth: "min-content",
  borderRadius: 3,
  bgcolor: "surfaceContainerHighest",
  color: "onSurface",
};

const value = {
  flexGrow: 1,
  minWidth: 0,
  minHeight: 56,
  display: "flex",
  flexDirection: "column",
  alignItems: "start",
  justifyContent: "center",
  textAlign: "start",
  gap: 0.25,
  pl: 1.5,
  py: 0.75,
  borderRadius: "inherit",
};
