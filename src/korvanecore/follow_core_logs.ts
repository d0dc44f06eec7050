import { EMPTY, type Observable, type Subscription, switchMap } from "rxjs";
import { type Logger, loggerOf } from "../core/logger/logger.ts";
import { callStream } from "./call_stream.ts";
import type { CoreClient } from "./core_interface/core_interface.ts";
import { reopenWithBackoff } from "./reopen_with_backoff.ts";

/** Maps the core's log levels to the logger's methods. */
const levels: Readonly<Record<string, keyof Logger>> = {
  trace: "trace",
  debug: "debug",
  info: "info",
  warn: "warning",
  error: "error",
  fatal: "fatal",
  panic: "fatal",
};

/** Copies both cores' log lines into the app's log. The front core forwards them, so it has to be open. */
export const followCoreLogs = (isFrontOpen: Observable<boolean>, front: () => CoreClient): Subscription =>
  isFrontOpen
    .pipe(
      switchMap((isOpen) =>
        isOpen ? reopenWithBackoff(callStream((signal) => front().watchLogs({}, { signal }))) : EMPTY,
      ),
    )
    .subscribe(({ type, level, message }) => loggerOf(`core.${type}`)[levels[level] ?? "info"](message));
