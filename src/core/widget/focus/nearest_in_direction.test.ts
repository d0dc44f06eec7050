import { expect, test } from "vitest";
import { type Direction, nearestInDirection } from "./nearest_in_direction.ts";

// A bar with two icons, a row with a button on it, three chips, a row with two buttons at its start.
const screen = {
  sort: { left: 300, right: 348, top: 0, bottom: 48 },
  more: { left: 352, right: 400, top: 0, bottom: 48 },
  profile: { left: 0, right: 400, top: 60, bottom: 120 },
  share: { left: 350, right: 390, top: 70, bottom: 110 },
  all: { left: 0, right: 80, top: 140, bottom: 172 },
  free: { left: 90, right: 170, top: 140, bottom: 172 },
  fast: { left: 180, right: 260, top: 140, bottom: 172 },
  logs: { left: 0, right: 400, top: 800, bottom: 860 },
  flag: { left: 10, right: 50, top: 810, bottom: 850 },
  group: { left: 60, right: 120, top: 815, bottom: 845 },
};
type Place = keyof typeof screen;

test.each<[Place, Direction, Place | undefined]>([
  ["sort", "right", "more"],
  ["more", "right", undefined],
  ["sort", "left", undefined], // what lies left of it lies in other rows
  ["more", "down", "profile"],
  ["profile", "right", "share"],
  ["share", "left", "profile"],
  ["profile", "left", undefined],
  ["profile", "down", "fast"],
  ["all", "right", "free"],
  ["free", "right", "fast"],
  ["fast", "up", "profile"],
  ["fast", "down", "logs"],
  ["logs", "down", undefined],
  ["logs", "up", "fast"],
  ["logs", "left", "flag"],
  ["flag", "right", "group"],
  ["group", "right", "logs"],
])("from %s %s to %s", (from, direction, to) => {
  const others = (Object.keys(screen) as Place[]).filter((place) => place !== from);
  expect(nearestInDirection(screen[from], direction, others, (place) => screen[place])).toBe(to);
});
