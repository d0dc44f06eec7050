import CodeIcon from "@mui/icons-material/CodeRounded";
import ExpandIcon from "@mui/icons-material/ExpandMoreRounded";
import Button from "@mui/material/Button";
import Collapse from "@mui/material/Collapse";
import { type ReactNode, useState } from "react";

/** What only some want to know: out of sight until they ask for it. */
export function TechnicalDetails({ label, children }: { label: string; children: ReactNode }) {
  const [isExpanded, setExpanded] = useState(false);
  return (
    <div>
      <Button
        fullWidth
        color="inherit"
        startIcon={<CodeIcon />}
        endIcon={<ExpandIcon sx={{ transition: "rotate 200ms", rotate: isExpanded ? "180deg" : 0 }} />}
        aria-expanded={isExpanded}
        onClick={() => setExpanded(!isExpanded)}
        sx={{ justifyContent: "start", textAlign: "start", "& .MuiButton-endIcon": { marginInlineStart: "auto" } }}
      >
        {label}
      </Button>
      <Collapse
        in={isExpanded}
        timeout={200}
        unmountOnExit
        onEntered={(details) => details.scrollIntoView({ block: "nearest", behavior: "smooth" })}
      >
        {children}
      </Collapse>
    </div>
  );
}
