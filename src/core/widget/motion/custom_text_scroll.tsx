import Typography, { type TypographyProps } from "@mui/material/Typography";
import useMediaQuery from "@mui/material/useMediaQuery";
import { useEffect, useRef } from "react";
import { useSubject } from "../use_subject.ts";
import { appSeen } from "./ambient_motion.ts";

type Props = Omit<TypographyProps, "children" | "noWrap"> & { children: string };

/** One line. What doesn't fit comes into sight as the text slides to its end and back; without motion it wraps. */
export function CustomTextScroll({ children, ...style }: Props) {
  const text = useRef<HTMLSpanElement>(null);
  const isReduced = useMediaQuery("(prefers-reduced-motion: reduce)");
  const isSeen = useSubject(appSeen);
  useEffect(() => {
    const line = text.current;
    const frame = line?.parentElement;
    if (!frame || isReduced || !isSeen) return;
    let motion: Animation | undefined;
    const observer = new ResizeObserver(() => {
      motion?.cancel();
      motion = slide(line, line.offsetWidth - frame.clientWidth);
    });
    observer.observe(frame);
    observer.observe(line);
    return () => {
      observer.disconnect();
      motion?.cancel();
    };
  }, [isReduced, isSeen]);
  return (
    <Typography {...style} noWrap={!isReduced} style={{ textOverflow: "clip" }}>
      <span ref={text} style={{ display: "inline-block" }}>
        {children}
      </span>
    </Typography>
  );
}

/** Both in milliseconds. */
const perPixel = 1000 / 30;
const rest = 2000;

function slide(line: HTMLElement, distance: number): Animation | undefined {
  if (distance <= 0) return undefined;
  const way = distance * perPixel;
  const duration = 2 * (way + rest);
  const end = `translateX(${getComputedStyle(line).direction === "rtl" ? distance : -distance}px)`;
  const steps = [
    ["none", 0],
    [end, way],
    [end, way + rest],
    ["none", duration - rest],
    ["none", duration],
  ] as const;
  return line.animate(
    steps.map(([transform, time]) => ({ transform, offset: time / duration })),
    { duration, iterations: Number.POSITIVE_INFINITY },
  );
}
