import Box from "@mui/material/Box";
import Typography from "@mui/material/Typography";
import type { ReactNode } from "react";

interface Props {
  tone: keyof typeof tones;
  icon: ReactNode;
  title: string;
  /** An icon button beside the title. */
  action?: ReactNode;
  children: ReactNode;
}

/** Something about proxies that the user should know. */
export function NoteBox({ tone, icon, title, action, children }: Props) {
  return (
    <Box sx={{ ...box, ...tones[tone] }}>
      <Box sx={{ display: "flex", alignItems: "center", gap: 1 }}>
        {icon}
        <Typography variant="labelLarge" component="h3" sx={{ flexGrow: 1 }}>
          {title}
        </Typography>
        {action}
      </Box>
      {children}
    </Box>
  );
}

const box = {
  display: "grid",
  gap: 1,
  p: 1.5,
  borderRadius: 4,
  "& > .MuiButton-root": { justifyContent: "start" }, // a remote control would miss one that is less wide
};

const tones = {
  primary: { bgcolor: "primaryContainer", color: "onPrimaryContainer" },
  secondary: { bgcolor: "secondaryContainer", color: "onSecondaryContainer" },
  warning: { bgcolor: "warningContainer", color: "onWarningContainer" },
  error: { bgcolor: "errorContainer", color: "onErrorContainer" },
};
