import { type Keyframes, keyframes } from "@emotion/react";
import Box from "@mui/material/Box";
import { AmbientLoop, inLoop } from "../../../core/widget/motion/ambient_loop.tsx";

const duration = 6.8;
const at = (seconds: number) => `${(seconds / duration) * 100}%`;

const comeIn = "cubic-bezier(0.25, 0.46, 0.45, 0.94)";
const leave = "cubic-bezier(0.33, 0, 0.67, 0.33)";
const swing = "cubic-bezier(0.645, 0.045, 0.355, 1)";

/** Shaken by the first traveller, who knocks; then it opens for all of them. */
const leaf = keyframes({
  [`from, ${at(0.8)}`]: { rotate: "0deg" },
  [at(0.9)]: { rotate: "-6deg" },
  [at(1.1)]: { rotate: "2deg" },
  [`${at(1.3)}, ${at(2.5)}`]: { rotate: "0deg", animationTimingFunction: swing },
  [`${at(3.1)}, ${at(5.55)}`]: { rotate: "-90deg", animationTimingFunction: swing },
  [`${at(6.15)}, to`]: { rotate: "0deg" },
});

const outside = { translate: "-2px" };
const gone = { translate: "25px" };

const places = [8.3, 4.7, 1.1];
const travellers = places.map((place, index) => {
  const waiting = { translate: `${place}px` };
  const goes = { [at(2.9 + 0.3 * index)]: { ...waiting, animationTimingFunction: leave } };
  const passed = { [`${at(4 + 0.3 * index)}, to`]: gone };
  if (index === 0) {
    return keyframes({
      from: { ...outside, animationTimingFunction: "ease-in" },
      [at(0.8)]: { translate: "9.9px", scale: "0.65 1.24", animationTimingFunction: "ease-out" },
      [at(0.9)]: { translate: "9px", scale: "1", animationTimingFunction: "ease-out" },
      [at(1.3)]: waiting,
      ...goes,
      ...passed,
    });
  }
  const start = 0.55 * index;
  return keyframes({
    [`from, ${at(start)}`]: { ...outside, animationTimingFunction: comeIn },
    [at(start + 0.9)]: waiting,
    ...goes,
    ...passed,
  });
});

interface Props {
  size: number | string;
  isMoving: boolean;
  /** How it stands while it doesn't move. */
  isShut?: boolean;
}

/** Travellers before a door that lets them through, in the colour of the text around it. */
export function PassingDoor({ size, isMoving, isShut }: Props) {
  const still = <Door size={size} move={(frames) => (isShut && frames === leaf ? { rotate: "0deg" } : undefined)} />;
  if (!isMoving) return still;
  return <AmbientLoop period={duration * 1000} still={still} moving={<Door size={size} move={inLoop} />} />;
}

function Door({ size, move }: { size: Props["size"]; move: (frames: Keyframes) => object | undefined }) {
  const half = (
    <>
      <path d="M12 2v5" />
      <Box component="path" d="M12 7v5" sx={{ rotate: "-90deg", transformOrigin: "12px 7px", ...move(leaf) }} />
    </>
  );
  return (
    <Box component="svg" viewBox="0 0 24 24" aria-hidden data-directed sx={picture} style={{ width: size }}>
      <g stroke="currentcolor" strokeWidth={1.8} strokeLinecap="round">
        {half}
        <g transform="matrix(1 0 0 -1 0 24)">{half}</g>
      </g>
      {travellers.map((journey, index) => (
        <Box
          component="circle"
          key={journey.name}
          cy={12}
          r={1.2}
          sx={{ translate: `${places[index]}px`, transformOrigin: "0 12px", ...move(journey) }}
        />
      ))}
    </Box>
  );
}

const picture = {
  display: "block",
  aspectRatio: "1",
  fill: "currentcolor",
  // They fade into the distance. Chrome before 120 needs the prefix.
  WebkitMaskImage: "linear-gradient(90deg, #000 83%, transparent)",
};
