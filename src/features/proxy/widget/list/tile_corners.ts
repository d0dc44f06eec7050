/** The `borderRadius` of one of `count` tiles: only the corners of the whole grid are round. */
export function tileCorners(index: number, count: number, columns: number): string {
  const [isTop, isBottom] = [index < columns, index + columns >= count];
  const [isStart, isEnd] = [index % columns === 0, (index + 1) % columns === 0 || index === count - 1];
  const corners = [isTop && isStart, isTop && isEnd, isBottom && isEnd, isBottom && isStart];
  return corners.map((isRound) => (isRound ? "20px" : "4px")).join(" ");
}
