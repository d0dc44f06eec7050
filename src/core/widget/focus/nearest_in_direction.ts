export type Direction = "up" | "down" | "left" | "right";

type Rect = Readonly<Record<"left" | "right" | "top" | "bottom", number>>;

/** Which of the places a remote control's arrow key leads to; undefined where nothing lies in its direction. */
export function nearestInDirection<T>(
  from: Rect,
  direction: Direction,
  places: Iterable<T>,
  rectOf: (place: T) => Rect,
): T | undefined {
  let nearest: T | undefined;
  let least = Number.POSITIVE_INFINITY;
  const start = turn(from, direction);
  for (const place of places) {
    const end = turn(rectOf(place), direction);
    const isInside = end.top < start.bottom && end.bottom > start.top && end.left < start.right;
    if (center(end) <= (isInside ? center(start) : start.right - 1)) continue;
    // A row is reached at its middle from a button on it: others may lie between.
    const ahead = Math.max(0, (isInside ? center(end) : end.left) - start.right);
    const aside = Math.max(0, end.top - start.bottom, start.top - end.bottom);
    if (aside > 0 && (direction === "left" || direction === "right")) continue; // they stay in their row
    const offCenter = Math.abs(end.top + end.bottom - start.top - start.bottom);
    const distance = ahead + 2 * aside + offCenter / 1000;
    if (distance < least) {
      least = distance;
      nearest = place;
    }
  }
  return nearest;
}

const center = ({ left, right }: Rect) => (left + right) / 2;

/** Turns the screen until the direction points to the right. */
function turn({ left, right, top, bottom }: Rect, direction: Direction): Rect {
  switch (direction) {
    case "right":
      return { left, right, top, bottom };
    case "left":
      return { left: -right, right: -left, top, bottom };
    case "down":
      return { left: top, right: bottom, top: left, bottom: right };
    case "up":
      return { left: -bottom, right: -top, top: left, bottom: right };
  }
}
