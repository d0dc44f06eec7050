import { keyframes } from "@emotion/react";
import Box from "@mui/material/Box";
import DialogActions from "@mui/material/DialogActions";
import DialogContent from "@mui/material/DialogContent";
import DialogTitle from "@mui/material/DialogTitle";
import { type KeyboardEvent, type ReactNode, useLayoutEffect, useRef, useState } from "react";
import { focusableIn } from "../focus/arrow_keys.ts";

interface Props {
  icon?: ReactNode;
  title?: ReactNode;
  /** Text buttons; the one that goes on comes last. */
  actions?: ReactNode;
  /** For two columns, where the window has room for them. */
  isWide?: boolean;
  children: ReactNode;
}

/** What stands in a dialog: something to read or to choose, and below it the buttons. */
export function AlertDialog({ icon, title, actions, isWide, children }: Props) {
  const heading = useRef<HTMLDivElement>(null);
  const content = useRef<HTMLDivElement>(null);
  const buttons = useRef<HTMLDivElement>(null);
  const [isLongText, setLongText] = useState(false);
  /** In a low window, or in large text, the title makes room: it scrolls with the content. */
  const [isLow, setLow] = useState(false);
  useLayoutEffect(() => {
    const { current } = content;
    setLongText(!!current && current.scrollHeight > current.clientHeight && focusableIn(current).length === 0);
    const measure = () => {
      setLow(heightOf(heading.current) + heightOf(buttons.current) > window.innerHeight / 3);
      keepFocusInSight(current); // a keyboard may have come up
    };
    measure();
    window.addEventListener("resize", measure);
    return () => window.removeEventListener("resize", measure);
  }, []);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the title has pushed the content down, or let it go up
  useLayoutEffect(() => keepFocusInSight(content.current), [isLow]);
  const head = (icon || title) && (
    <Box ref={heading} sx={[{ color: "onSurface" }, isLow && { mx: -3, mb: 1 }]}>
      {icon && <Box sx={{ display: "grid", placeItems: "center", pt: 3, color: "secondary.main" }}>{icon}</Box>}
      {title && <DialogTitle sx={{ pb: 1, ...(icon && { pt: 2, textAlign: "center" }) }}>{title}</DialogTitle>}
    </Box>
  );
  return (
    <>
      {!isLow && head}
      <DialogContent
        ref={content}
        data-wide={isWide}
        tabIndex={isLongText ? 0 : undefined}
        onKeyDown={isLongText ? scrollFirst : undefined}
        sx={{
          "&&": { pt: isLow && head ? 0 : title ? 1 : 3 },
          pb: actions ? 1 : 3,
          whiteSpace: "pre-line",
          overflowWrap: "anywhere",
        }}
      >
        {isLow && head}
        {children}
      </DialogContent>
      {actions && (
        <DialogActions ref={buttons} sx={{ pt: 2, "& > *": { animation: `${untouched} 300ms` } }}>
          {actions}
        </DialogActions>
      )}
    </>
  );
}

/** The second of two quick taps isn't meant for a button that has just come to this place. */
const untouched = keyframes({ "from, to": { pointerEvents: "none" } });

const heightOf = (part: HTMLElement | null) => part?.offsetHeight ?? 0;

function keepFocusInSight(content: HTMLElement | null) {
  const { activeElement } = document;
  if (content?.contains(activeElement)) activeElement?.scrollIntoView({ block: "nearest" });
}

/** A remote control reads a text to its end before it goes on to the buttons. */
function scrollFirst(event: KeyboardEvent<HTMLElement>) {
  const { scrollTop, scrollHeight, clientHeight } = event.currentTarget;
  const isBelow = event.key === "ArrowDown" && scrollTop + clientHeight < scrollHeight - 1;
  const isAbove = event.key === "ArrowUp" && scrollTop > 0;
  if (isBelow || isAbove) event.stopPropagation();
}
