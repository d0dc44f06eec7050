import { expect, test } from "vitest";
import type { EclipseLook } from "../../model/connection_look.ts";
import { type EclipseInputs, EclipseMotion, logoColor } from "./eclipse_motion.ts";

const inputs = (look: EclipseLook, more?: Partial<EclipseInputs>): EclipseInputs => ({
  look,
  accent: "#000000",
  traffic: { download: 1, upload: 0 },
  isStill: false,
  isCalm: false,
  ...more,
});

test.each<[string, EclipseLook[], number, boolean]>([
  ["after a start", ["idle", "starting"], 1, true],
  ["after a long interruption", ["connected", "waiting"], 2.1, true],
  ["after a short one", ["connected", "waiting"], 1.9, false],
  ["when the app opens over it", ["loading"], 1, false],
  ["when the page opens over it", [], 1, false],
])("whether a tunnel is celebrated %s", (_, before, gap, isCelebrated) => {
  const motion = new EclipseMotion();
  for (const look of before) motion.advance(inputs(look), 100);
  expect(motion.advance(inputs("connected"), 100 + gap).frame.time === 0).toBe(isCelebrated);
});

test.each<[EclipseLook, Partial<EclipseInputs>, (number | null)[]]>([
  ["idle", {}, [33, null, null, null]],
  ["broken", {}, [33, null, null, null]],
  ["error", {}, [33, 33, 50, null]],
  ["waiting", {}, [33, 33, 50, 50]],
  ["connected", {}, [33, 33, 66, 66]],
  ["connected", { isCalm: true }, [33, 33, null, null]],
  ["connected", { isStill: true }, [null, null, null, null]],
])("how often and how long %s asks for frames (%o)", (look, more, periods) => {
  const motion = new EclipseMotion();
  motion.advance(inputs("starting"), 0);
  expect([0, 1.2, 5, 60].map((now) => motion.advance(inputs(look, more), now).period)).toEqual(periods);
});

test("a change in the middle of another goes on from the colour that is shown", () => {
  const motion = new EclipseMotion();
  motion.advance(inputs("idle"), 0);
  motion.advance(inputs("starting", { accent: "#0000c8" }), 0);
  const error = inputs("error", { accent: "#ff0000" });
  expect(logoColor(motion.advance(error, 0.225).frame)).toBe("rgb(0, 0, 100)");
  expect(logoColor(motion.advance(error, 0.7).frame)).toBe("rgb(255, 0, 0)");
});

test("a tunnel that came up out of sight is shown as it is by now", () => {
  const motion = new EclipseMotion();
  motion.advance(inputs("starting"), 0);
  motion.advance(inputs("connected", { isStill: true }), 1);
  const { time, traffic } = motion.advance(inputs("connected"), 1.1).frame;
  expect(time).toBeGreaterThan(3);
  expect(traffic).toEqual({ download: 1, upload: 0 });
});
