/*
 * Checks which steps `runSteps` runs and how it ends when a step throws, rejects, recovers or
 * hangs. The `run` helper turns each case into one string, such as "1 2 done", and the log levels
 * are read back from the shared ring.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { logRing } from "../logger/log_ring.ts";
import { ProviderContainer } from "../state/container.ts";
import { runSteps, type StartUpStep } from "./run_steps.ts";

// The ring outlives a single test, and the tests below expect exact entries in it.
beforeEach(() => logRing.clear());

const broken = () => {
  throw new Error("no");
};

/** The steps that ran, and whether start-up came to its end. */
async function run(...steps: Partial<StartUpStep>[]) {
  const ran: string[] = [];
  const named = steps.map((step, index) => ({
    name: `${index + 1}`,
    ...step,
    // This comes after the spread, so it replaces the step's own `run`. The number is noted before
    // the work starts, which is why a failing step is listed too.
    run: (container: ProviderContainer) => {
      ran.push(`${index + 1}`);
      return step.run?.(container);
    },
  }));
  const ended = await runSteps(new ProviderContainer(), named).then(
    () => "done",
    () => "stopped",
  );
  return [...ran, ended].join(" ");
}

test("a failed step stops start-up unless the app can do without it or help comes", async () => {
  const recover = vi.fn(async () => {});
  expect(await run({ run: broken }, {})).toBe("1 stopped");
  // Step 1 throws and step 2 returns a rejected promise; both must count as failures.
  expect(await run({ run: broken, mayFail: true }, { run: async () => broken(), mayFail: true }, {})).toBe(
    "1 2 3 done",
  );
  expect(await run({ run: broken, recover }, {})).toBe("1 2 done");
  expect(recover).toHaveBeenCalledTimes(1);
  // Four steps failed above: one fatal, two with `mayFail`, and one that recovers, which is still
  // logged as severe.
  const levels = logRing.view("boot", "INFO", "error initializing").map(({ level }) => level);
  expect(levels).toEqual(["SEVERE", "WARNING", "WARNING", "SEVERE"]);
});

test("start-up does not wait for ever for what may take long", async () => {
  vi.useFakeTimers();
  const never = new Promise(() => {});
  const ended = run({ run: () => never, mayFail: true, atMost: 1000 }, {});
  // One millisecond short of `atMost` nothing is logged; at 1000 the step counts as failed and
  // step 2 runs.
  await vi.advanceTimersByTimeAsync(999);
  expect(logRing.view("boot", "WARNING", "")).toHaveLength(0);
  await vi.advanceTimersByTimeAsync(1);
  expect(await ended).toBe("1 2 done");
  vi.useRealTimers();
});
