import { stackTraceOf } from "../model/failure.ts";
import { textOf } from "../utils/format/text_form.ts";
import { isAtLeast, type Level } from "./log_level.ts";
import { logRing } from "./log_ring.ts";
import { maskLink } from "./mask_link.ts";

/** Writes to the app's log under one name; never throws. */
export type Logger = ReturnType<typeof loggerOf>;

/** The logger of a service or screen, named after its class. */
export const appLogger = (name: string) => loggerOf(`app.${name}`);

/** The same for what talks to the outside. */
export const infraLogger = (name: string) => loggerOf(`infra.${name}`);

export function loggerOf(name: string) {
  /** The page only passes on what the core says, so its stack would tell nothing. */
  const isOfCore = name.startsWith("core.");
  const at = (level: Level) =>
    function log(message: string, error?: unknown): void {
      logRing.add({
        level,
        loggerName: name,
        message: maskLink(message),
        time: new Date(),
        error: error === undefined ? undefined : maskLink(textOf(error)),
        stackTrace:
          stackTraceOf(error) ?? (isAtLeast(level, "SEVERE") && !isOfCore ? stackTraceBefore(log) : undefined),
      });
    };
  return {
    trace: at("FINEST"),
    debug: at("FINE"),
    info: at("INFO"),
    warning: at("WARNING"),
    error: at("SEVERE"),
    fatal: at("SHOUT"),
  };
}

function stackTraceBefore(log: (message: string) => void): string | undefined {
  const here = new Error();
  Error.captureStackTrace(here, log);
  return stackTraceOf(here);
}
