import { alpha } from "@mui/material/styles";
import { easeInOut, easeOut, spring, swell, turn, within } from "./curves.ts";
import { type EclipseFrame, logoColor } from "./eclipse_motion.ts";
import { rimLight } from "./lights_painter.ts";
import {
  logoBox,
  paintDrainingLogo,
  paintLivingLogo,
  paintLogoBacking,
  paintRestingLogo,
  paintSparkle,
  paintWave,
} from "./logo_painter.ts";

type Canvas = CanvasRenderingContext2D;

interface Setting {
  readonly isDark: boolean;
  /** Not while another picture stands in its place. */
  readonly showLogo: boolean;
  /** The logo doesn't breathe. */
  readonly isStatic: boolean;
}

/** Of the disc, in the units of this drawing. Its centre is the origin. */
const radius = 74;
const badge = { centre: 0.74 * radius * Math.SQRT1_2, radius: 0.22 * radius };
const percent = (units: number) => `${(50 * units) / radius}%`;

/** Draws what tells the state: the logo on the disc, and the rings on and around it. */
export const EclipseButtonPainter = {
  /** The side of its canvas, in diameters of the disc. */
  reach: 1.5,

  /** Where the badge of an error lies in the disc's square. */
  errorBadgeRect: {
    left: percent(radius + badge.centre - badge.radius),
    top: percent(radius + badge.centre - badge.radius),
    width: percent(2 * badge.radius),
    height: percent(2 * badge.radius),
  },

  paint(canvas: Canvas, frame: EclipseFrame, setting: Setting): void {
    const middle = canvas.canvas.width / 2;
    const scale = middle / EclipseButtonPainter.reach / radius;
    canvas.reset();
    canvas.setTransform(scale, 0, 0, scale, middle, middle);
    const shown = frame.previous === frame.look ? 1 : easeInOut(frame.time / 0.35);
    if (shown < 1) {
      canvas.globalAlpha = 1 - shown;
      paintLook(canvas, { ...frame, look: frame.previous, time: frame.time + 3, color: frame.previousColor }, setting);
    }
    canvas.globalAlpha = shown;
    paintLook(canvas, frame, setting);
  },
};

function paintLook(canvas: Canvas, frame: EclipseFrame, { isDark, showLogo, isStatic }: Setting) {
  const color = logoColor(frame);
  const inLogoBox = (paint: (canvas: Canvas, color: string, frame: EclipseFrame) => void) => {
    canvas.save();
    canvas.translate(-radius / 2, -0.52 * radius);
    canvas.scale(radius / logoBox, radius / logoBox);
    paint(canvas, color, frame);
    canvas.restore();
  };
  const logo: typeof inLogoBox = (paint) => showLogo && inLogoBox(paint);

  switch (frame.look) {
    case "loading":
      canvas.globalAlpha *= 0.38;
      return logo(paintRestingLogo);
    case "idle":
      return logo(paintRestingLogo);
    case "starting":
    case "stopping":
      return logo(paintWave);
    case "waiting":
      paintRadar(canvas, color, frame);
      logo(paintLogoBacking);
      return logo(paintWave);
    case "connected":
      paintRipple(canvas, color, frame);
      ring(canvas, radius - 0.5, 1.6, rimLight(frame.traffic, isDark));
      logo(() => paintLivingLogo(canvas, color, frame, isStatic));
      return inLogoBox(paintSparkle);
    case "broken":
      paintBrokenRing(canvas, color);
      return logo(paintRestingLogo);
    case "error":
      logo(paintDrainingLogo);
      return paintErrorBadge(canvas, color, frame);
  }
}

function paintRadar(canvas: Canvas, color: string, { phase }: EclipseFrame) {
  const sweep = canvas.createConicGradient((turn * phase) / 3.6, 0, 0);
  sweep.addColorStop(0.72, alpha(color, 0));
  sweep.addColorStop(1, alpha(color, 0.14));
  dot(canvas, radius - 0.5, sweep);
  for (const share of [0.45, 0.75]) ring(canvas, share * radius, 1, alpha(color, 0.07));
}

function paintRipple(canvas: Canvas, color: string, { time }: EclipseFrame) {
  const left = 1 - time / 1.4;
  if (left > 0) ring(canvas, radius * (1 + 0.45 * easeOut(1 - left)), 3 * left + 0.5, alpha(color, 0.6 * left));
}

/** So that a tunnel through which nothing gets differs from a sound one by more than its colour. */
function paintBrokenRing(canvas: Canvas, color: string) {
  const size = 1.45 * radius;
  canvas.save();
  canvas.lineCap = "round";
  canvas.setLineDash([0.04 * turn * size, 0.06 * turn * size]);
  ring(canvas, size, 4.4, color);
  canvas.restore();
}

function paintErrorBadge(canvas: Canvas, color: string, { time }: EclipseFrame) {
  const beat = within(1.8, time - 0.9) / 1.8;
  const size = badge.radius * spring(1.4 * (time - 0.1)) * (1 + 0.05 * easeOut((time - 0.7) / 0.6) * swell(beat));
  if (size <= 0) return;
  canvas.save();
  canvas.translate(badge.centre, badge.centre);
  if (time >= 0.9) {
    ring(canvas, badge.radius + 2.5 + 12 * easeOut(beat), 2.5 * (1 - beat) + 0.5, alpha(color, 0.55 * (1 - beat)));
  }
  dot(canvas, size + 2.5, "#fff");
  dot(canvas, size, color);
  canvas.scale(size, size);
  canvas.beginPath();
  canvas.roundRect(-0.11, -0.56, 0.22, 0.77, 0.11);
  canvas.fillStyle = "#fff";
  canvas.fill();
  canvas.translate(0, 0.42);
  dot(canvas, 0.12, "#fff");
  canvas.restore();
}

function ring(canvas: Canvas, size: number, width: number, color: string) {
  canvas.beginPath();
  canvas.arc(0, 0, size, 0, turn);
  canvas.lineWidth = width;
  canvas.strokeStyle = color;
  canvas.stroke();
}

function dot(canvas: Canvas, size: number, style: string | CanvasGradient) {
  canvas.beginPath();
  canvas.arc(0, 0, size, 0, turn);
  canvas.fillStyle = style;
  canvas.fill();
}
