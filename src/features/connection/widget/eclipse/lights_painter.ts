import { alpha } from "@mui/material/styles";
import { blend, turn } from "./curves.ts";
import type { EclipseFrame } from "./eclipse_motion.ts";
import type { EclipseTraffic } from "./eclipse_traffic.ts";

/** A corona of soft rays in a glow, with flares that come and go, and sparks. */
interface Light {
  /** On a light and on a dark page. */
  readonly colors: readonly [light: string, dark: string];
  readonly rays: number;
  /** At its strongest, in radii of the disc. */
  readonly reach: number;
  /** Of a ray, in radii. */
  readonly width: number;
  /** Opacities from the disc's edge outwards. */
  readonly glow: readonly number[];
  /** Which way the sparks fly. */
  readonly sparks: "in" | "out";
  readonly seed: number;
}

const sun: Light = {
  colors: ["#f59e0b", "#ffb020"],
  rays: 40,
  reach: 0.75,
  width: 0.26,
  glow: [0.55, 0.3, 0.12, 0.03, 0],
  sparks: "in",
  seed: 10,
};

const plasma: Light = {
  colors: ["#2563eb", "#3f7bff"],
  rays: 48,
  reach: 1.1,
  width: 0.16,
  glow: [0, 0.02, 0.08, 0.12, 0.06, 0.02, 0],
  sparks: "out",
  seed: 40,
};

/** The canvas's side in diameters of the disc, and in pixels: lights so soft look no better on a sharper one. */
const side = 2.5;
const pixels = 320;
/** Of the disc, whose centre is the origin. */
const radius = pixels / side / 2;

/** Draws the traffic as light from behind the disc: a warm sun for what comes in, a blue plasma for what goes out. */
export const LightsPainter = {
  reach: side,
  pixels,

  paint(canvas: CanvasRenderingContext2D, { traffic, phase }: EclipseFrame, isDark: boolean): void {
    canvas.reset();
    if (isDark) canvas.globalCompositeOperation = "lighter";
    paintLight(canvas, plasma, traffic.upload, phase, isDark);
    paintLight(canvas, sun, traffic.download, phase, isDark);
  },
};

/** What the lights cast on the disc's rim: mostly the stronger one's colour. */
export function rimLight({ download, upload }: EclipseTraffic, isDark: boolean): string {
  const theme = isDark ? 1 : 0;
  const color = blend(sun.colors[theme], plasma.colors[theme], upload / (download + upload || 1));
  return alpha(color, 0.55 * Math.max(download, upload));
}

function paintLight(canvas: CanvasRenderingContext2D, light: Light, level: number, phase: number, isDark: boolean) {
  if (level < 0.01) return;
  const color = light.colors[isDark ? 1 : 0];
  const strength = Math.min(1, 0.15 + level);
  const reach = radius * light.reach * (0.3 + 0.7 * level);
  const picture = rayOf(color);
  /** From 0 to 1, each time the same for the same thing. */
  const random = (index: number, property: number) => {
    const value = Math.sin(index * 12.9898 + (light.seed + property) * 78.233) * 43758.5453;
    return value - Math.floor(value);
  };
  const turnTo = (angle: number) =>
    canvas.setTransform(Math.cos(angle), Math.sin(angle), -Math.sin(angle), Math.cos(angle), pixels / 2, pixels / 2);
  const paintRay = (angle: number, length: number, width: number, opacity: number) => {
    turnTo(angle);
    canvas.globalAlpha = opacity * strength;
    canvas.drawImage(picture, radius * 0.97, (-width * radius) / 2, length, width * radius);
  };

  const glow = canvas.createRadialGradient(0, 0, radius * 0.97, 0, 0, radius + reach);
  for (const [index, opacity] of light.glow.entries()) {
    glow.addColorStop(index / (light.glow.length - 1), alpha(color, opacity * strength));
  }
  turnTo(0);
  canvas.globalAlpha = 1;
  canvas.fillStyle = glow;
  canvas.beginPath();
  canvas.arc(0, 0, radius + reach, 0, turn);
  canvas.fill();

  for (let ray = 0; ray < light.rays; ray++) {
    const drift = 0.03 * phase * (random(ray, 1) > 0.5 ? 1 : -1);
    const length = (0.4 + 0.8 * random(ray, 2) ** 1.5) * (0.75 + 0.25 * Math.sin(0.6 * phase + ray));
    const angle = (turn * (ray + 0.9 * random(ray, 0))) / light.rays + drift;
    paintRay(angle, reach * length, light.width * (0.5 + random(ray, 3)), 0.2 + 0.4 * random(ray, 4));
  }

  for (let slot = 0; slot < 7; slot++) {
    const time = phase / 3.4 + random(slot, 5);
    const flare = slot + 7 * Math.floor(time);
    const life = time % 1;
    const length = (0.8 + 0.5 * random(flare, 7)) * Math.min(1, life / 0.6);
    paintRay(turn * random(flare, 6), reach * length, light.width, 0.7 * Math.sin(Math.PI * life) ** 2);
  }

  turnTo(0);
  canvas.fillStyle = color;
  for (let spark = 0; spark < 16; spark++) {
    const way = (phase * (0.18 + 0.1 * random(spark, 8)) + random(spark, 9)) % 1;
    const distance = radius + reach * 1.2 * (light.sparks === "in" ? 1 - way : way);
    const angle = turn * random(spark, 10);
    canvas.globalAlpha = 0.8 * strength * Math.sin(Math.PI * way);
    canvas.beginPath();
    canvas.arc(distance * Math.cos(angle), distance * Math.sin(angle), radius * 0.018, 0, turn);
    canvas.fill();
  }
}

const rays = new Map<string, ImageBitmap>();

/** A ray from left to right, blurred once instead of in every frame. */
function rayOf(color: string): ImageBitmap {
  const known = rays.get(color);
  if (known) return known;
  const length = 128;
  const width = 32;
  const picture = new OffscreenCanvas(length, width);
  const canvas = picture.getContext("2d") as OffscreenCanvasRenderingContext2D;
  canvas.fillStyle = color;
  for (let x = 0; x < length; x++) {
    const way = x / length;
    const spread = 0.32 * (1 - 0.75 * way);
    for (let y = 0; y < width; y++) {
      const aside = Math.abs((y + 0.5) / width - 0.5) * 2;
      const opacity = (1 - way) ** 1.4 * Math.exp(-((aside / spread) ** 2) / 2) * (1 - aside ** 4);
      canvas.globalAlpha = opacity;
      canvas.fillRect(x, y, 1, 1);
    }
  }
  const ray = picture.transferToImageBitmap();
  rays.set(color, ray);
  return ray;
}
