import { type Keyframes, keyframes } from "@emotion/react";
import Box from "@mui/material/Box";
import { type ReactNode, useEffect, useRef, useState } from "react";
import { overshoot } from "../../theme/motion.ts";

type Key = string | number;

interface Layer {
  readonly id: Key;
  readonly child: ReactNode;
}

interface State {
  readonly current: Key;
  /** None until the first change: what is there from the start doesn't come in. */
  readonly leaving: readonly Layer[] | null;
}

interface Props {
  /** With another id comes another child; under the same one the child changes in place. */
  id: Key;
  /** Milliseconds. */
  duration?: number;
  enter?: Keyframes;
  leave?: Keyframes;
  /** Where the children lie on each other: `start`, `center` … for the block and the inline axis. */
  align?: string;
  children: ReactNode;
}

export const popIn = keyframes({
  from: { opacity: 0, transform: "scale(0)", animationTimingFunction: overshoot },
});

/** Lets a new child come in over the old one; a cross-fade unless told otherwise. */
export function AnimatedSwitch({
  id,
  duration = 250,
  enter = fadeIn,
  leave = fadeOut,
  align = "center",
  children,
}: Props) {
  const lastChild = useRef(children);
  const [{ current, leaving }, setState] = useState<State>({ current: id, leaving: null });
  if (current !== id) {
    const old = [...(leaving ?? []), { id: current, child: lastChild.current }];
    setState({ current: id, leaving: uniqueKeysLayout(old, id) });
  }
  useEffect(() => {
    lastChild.current = children;
  });
  const remove = (gone: Key) =>
    setState((now) => ({ ...now, leaving: now.leaving?.filter((layer) => layer.id !== gone) ?? null }));
  // One list for all, so that a child that begins to leave stays the same element.
  return (
    <Box sx={{ display: "grid", placeItems: align, "& > *": { gridArea: "1 / 1", minWidth: 0, maxWidth: "100%" } }}>
      {[...(leaving ?? []), { id, child: children }].map((layer) => {
        const isLeaving = layer.id !== id;
        return (
          <Box
            key={layer.id}
            inert={isLeaving}
            onAnimationEnd={(event) => isLeaving && event.target === event.currentTarget && remove(layer.id)}
            sx={leaving ? { animation: `${isLeaving ? leave : enter} ${duration}ms linear both` } : undefined}
          >
            {layer.child}
          </Box>
        );
      })}
    </Box>
  );
}

/** What lies below the child `current`: of each id only the newest layer, and none of the current one's. */
const uniqueKeysLayout = (layers: readonly Layer[], current: Key): readonly Layer[] => [
  ...new Map(layers.filter(({ id }) => id !== current).map((layer) => [layer.id, layer])).values(),
];

const fadeIn = keyframes({ from: { opacity: 0 } });
const fadeOut = keyframes({ to: { opacity: 0 } });
