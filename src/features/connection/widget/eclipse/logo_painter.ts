import { alpha } from "@mui/material/styles";
import artwork from "../../../../core/assets/logo.svg?raw";
import { easeInOut, easeOut, spring, swell, within } from "./curves.ts";
import type { EclipseFrame } from "./eclipse_motion.ts";

type Canvas = CanvasRenderingContext2D;

/** The side of the square that the mark fills. Everything here is drawn in it. */
export const logoBox = 64;
/** The mark lies from 3 to 21 in its file. */
const inBox = (coordinate: number) => ((coordinate - 3) * logoBox) / 18;

/**
 * Clockwise, as the wave runs. `wave` is its turn at a shape's foot and at its head, `step` the shape's turn when they
 * spring up or drain, and `tone` its opacity.
 */
const shapes = [
  { id: "stem", top: inBox(3), bottom: inBox(21), wave: [0, 1], step: 0, tone: 1 },
  { id: "upper-leaf", top: inBox(3), bottom: inBox(12), wave: [2, 2], step: 2, tone: 1 },
  { id: "lower-leaf", top: inBox(13.5), bottom: inBox(21), wave: [2.6, 2.6], step: 1, tone: 0.45 },
] as const;
type Shape = (typeof shapes)[number];

const outlines = new Map<Shape, Path2D>();

function outlineOf(shape: Shape): Path2D {
  const known = outlines.get(shape);
  if (known) return known;
  const outline = new Path2D();
  const drawn = new Path2D(new RegExp(`id="${shape.id}" d="([^"]+)"`).exec(artwork)?.[1]);
  outline.addPath(drawn, { a: inBox(4), d: inBox(4), e: inBox(0), f: inBox(0) });
  outlines.set(shape, outline);
  return outline;
}

export function paintRestingLogo(canvas: Canvas, color: string): void {
  for (const shape of shapes) fill(canvas, shape, alpha(color, shape.tone));
}

/** Keeps what lies below from shining through the logo. */
export function paintLogoBacking(canvas: Canvas): void {
  for (const shape of shapes) fill(canvas, shape, "#fff");
}

/** A crest of light runs through the shapes every 1.6 s. */
export function paintWave(canvas: Canvas, color: string, { phase, look }: EclipseFrame): void {
  for (const shape of shapes) {
    const light = canvas.createLinearGradient(0, shape.bottom, 0, shape.top);
    for (const [stop, place] of shape.wave.entries()) {
      const lit = within(1.6, phase - 0.3 * (look === "stopping" ? 2.6 - place : place));
      light.addColorStop(stop, alpha(color, 0.4 + (lit < 1 ? 0.6 * Math.sin(Math.PI * lit) : 0)));
    }
    fill(canvas, shape, light);
  }
}

/** The shapes spring up one after the other. Then they breathe and shine, and every 6 s a glint passes over them. */
export function paintLivingLogo(canvas: Canvas, color: string, frame: EclipseFrame, isStatic: boolean): void {
  const { time, phase, traffic } = frame;
  const settle = easeInOut((time - 1.2) / 1.2);
  const breathing = isStatic ? 0 : settle;
  const swollen = 0.03 * Math.max(traffic.download, traffic.upload);
  const heightAt = (step: number) =>
    (0.75 + 0.25 * spring(1.1 * time - 0.12 * step)) *
    (1 - breathing * (0.035 * swell(phase / 3.2 - 0.12 * step) - swollen));

  const whole = new Path2D();
  for (const shape of shapes) {
    const height = heightAt(shape.step);
    // The upper leaf stands on the lower one, and floats a little.
    const sunk = shape.id === "upper-leaf" ? (1 - heightAt(1)) * 12 - breathing * 1.2 * swell(phase / 2.6) : 0;
    const posed = new Path2D();
    posed.addPath(outlineOf(shape), { d: height, f: shape.bottom * (1 - height) + sunk });
    canvas.fillStyle = alpha(color, shape.tone);
    canvas.fill(posed);
    whole.addPath(posed);
  }

  const sheen = canvas.createLinearGradient(0, 0, 0, logoBox);
  sheen.addColorStop(0, white(0.16 * settle));
  sheen.addColorStop(1, white(0));
  canvas.fillStyle = sheen;
  canvas.fill(whole);

  const way = within(6, time - 1.5) / 1.6;
  if (way >= 1) return;
  const along = (distance: number) =>
    [logoBox / 2 + distance * Math.cos(0.35), logoBox / 2 + distance * Math.sin(0.35)] as const;
  const edge = -74 + 124 * easeInOut(way);
  const glint = canvas.createLinearGradient(...along(edge), ...along(edge + 24));
  for (const [stop, opacity] of [0, 0.28 * settle, 0].entries()) glint.addColorStop(stop / 2, white(opacity));
  canvas.fillStyle = glint;
  canvas.fill(whole);
}

/** A star that flashes once at the tip of the upper leaf. */
export function paintSparkle(canvas: Canvas, color: string, { time }: EclipseFrame): void {
  if (time <= 0.5 || time >= 1.4) return;
  const arm = 5.2 * Math.sin((Math.PI * (time - 0.5)) / 0.9);
  const [x, y] = [67, -2];
  canvas.beginPath();
  canvas.moveTo(x, y - arm);
  canvas.quadraticCurveTo(x, y, x + arm, y);
  canvas.quadraticCurveTo(x, y, x, y + arm);
  canvas.quadraticCurveTo(x, y, x - arm, y);
  canvas.quadraticCurveTo(x, y, x, y - arm);
  canvas.fillStyle = color;
  canvas.fill();
}

const dregs = [0.72, 0.52, 0.34] as const;

/** The logo shakes, and its colour runs out. What is left sloshes, and blinks where it is least. */
export function paintDrainingLogo(canvas: Canvas, color: string, { time, phase }: EclipseFrame): void {
  const unrest = easeOut((time - 0.7) / 0.6);
  for (const shape of shapes) {
    const { step, top, bottom } = shape;
    const drained = (1 - dregs[step]) * easeOut((time - (2 - step) * 0.1) / 0.55);
    const level = 1 - drained + 0.06 * unrest * Math.sin(2.3 * phase + 1.7 * step);
    const blink = step === 2 ? 0.4 * unrest * swell(phase / 2.2) : 0;
    canvas.save();
    canvas.translate(3 * Math.sin(38 * time) * Math.exp(-6 * time), 0);
    fill(canvas, shape, alpha(color, 0.16));
    canvas.beginPath();
    canvas.rect(0, bottom, logoBox, level * (top - bottom));
    canvas.clip();
    fill(canvas, shape, alpha(color, shape.tone * (1 - blink)));
    canvas.restore();
  }
}

const white = (opacity: number) => alpha("#fff", opacity);

function fill(canvas: Canvas, shape: Shape, style: string | CanvasGradient) {
  canvas.fillStyle = style;
  canvas.fill(outlineOf(shape));
}
