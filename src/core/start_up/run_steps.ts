import { loggerOf } from "../logger/logger.ts";
import type { ProviderContainer } from "../state/container.ts";

export interface StartUpStep {
  readonly name: string;
  readonly run: (container: ProviderContainer) => unknown;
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
    logger.debug(`initializing [${step.name}]`);
    const start = performance.now();
    try {
      await inTime(step, Promise.resolve(container).then(step.run));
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

async function inTime({ atMost }: StartUpStep, work: Promise<unknown>) {
  if (atMost === undefined) return work;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const tooLate = new Promise((_, reject) => {
    timer = setTimeout(() => reject(new Error(`not done after ${atMost} ms`)), atMost);
  });
  await Promise.race([work, tooLate]).finally(() => clearTimeout(timer));
}
