interface Contest<Result> {
  ours(): Result;
  yardstick(): Result;
}

/** Prints how long ours takes against the yardstick. */
export const compare = (name: string, contest: Contest<unknown>) =>
  compareTimes(name, { ours: () => timeOf(contest.ours), yardstick: () => timeOf(contest.yardstick) });

/**
 * For sides that tell their own milliseconds. Runs both in turns, so that whatever slows the machine slows both, and
 * prints the ratio of the best runs.
 */
export async function compareTimes(name: string, contest: Contest<Promise<number>>) {
  const best = { ours: Number.POSITIVE_INFINITY, yardstick: Number.POSITIVE_INFINITY };
  for (let round = 0; round < 5; round++) {
    for (const side of ["ours", "yardstick"] as const) best[side] = Math.min(best[side], await contest[side]());
  }
  const ratio = (best.ours / best.yardstick).toFixed(2);
  console.log(`${name}: ${ratio} × the yardstick (${best.ours.toFixed(1)} ms against ${best.yardstick.toFixed(1)} ms)`);
}

async function timeOf(run: () => unknown) {
  const start = performance.now();
  await run();
  return performance.now() - start;
}
