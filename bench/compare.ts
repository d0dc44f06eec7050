interface Contest {
  ours(): unknown;
  yardstick(): unknown;
}

/** Runs both in turns, so that whatever slows the machine slows both, and prints the ratio of the best runs. */
export async function compare(name: string, contest: Contest) {
  const best = { ours: Number.POSITIVE_INFINITY, yardstick: Number.POSITIVE_INFINITY };
  for (let round = 0; round < 5; round++) {
    for (const side of ["ours", "yardstick"] as const) {
      const start = performance.now();
      await contest[side]();
      best[side] = Math.min(best[side], performance.now() - start);
    }
  }
  const ratio = (best.ours / best.yardstick).toFixed(2);
  console.log(`${name}: ${ratio} × the yardstick (${best.ours.toFixed(1)} ms against ${best.yardstick.toFixed(1)} ms)`);
}
