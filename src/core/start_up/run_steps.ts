import { loggerOf } from "../logger/logger.ts";
import type { ProviderContainer } from "../state/container.ts";
import { withTimeout } from "../utils/async/with_timeout.ts";

export interface StartUpStep {
  readonly name: string;
  readonly run: (container: ProviderContainer) => unknown;
  /** Whether there is such a step at all; always when left out. */
  readonly isNeeded?: (container: ProviderContainer) => boolean;
  /** The app opens without it. */
  readonly mayFail?: boolean;
  /** How many milliseconds start-up waits; the work itself goes on. */
  readonly atMost?: number;
  /** Asks for help when the step fails; start-up goes on once that is done. */
  readonly recover?: (container: ProviderContainer, error: unknown) => Promise<void>;
}

const logger = loggerOf("boot.bootstrap");

/** Runs one step after another; throws the error of one that must not fail. */
export async function runSteps(container: ProviderContainer, steps: readonly StartUpStep[]): Promise<void> {
  for (const step of steps) {
    if (step.isNeeded?.(container) === false) continue;
    logger.debug(`initializing [${step.name}]`);
    const start = performance.now();
    try {
      const work = Promise.resolve(container).then(step.run);
      await (step.atMost ? withTimeout(work, step.atMost, `not done after ${step.atMost} ms`) : work);
      logger.debug(`initialized [${step.name}] in ${Math.round(performance.now() - start)} ms`);
    } catch (error) {
      const message = `error initializing [${step.name}]`;
      if (step.mayFail) logger.warning(message, error);
      else logger.error(message, error);
      if (step.recover) await step.recover(container, error);
      else if (!step.mayFail) throw error;
    }
  }
}
