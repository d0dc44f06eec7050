import { EMPTY, type Observable, type Subscription, switchMap } from "rxjs";
import { type Logger, loggerOf } from "../core/logger/logger.ts";
import { callStream } from "./call_stream.ts";
import type { CoreClient } from "./core_interface/core_interface.ts";
import { reopened } from "./reopened.ts";

/** What the app makes of the core's levels. */
const levels: Readonly<Record<string, keyof Logger>> = {
  trace: "trace",
  debug: "debug",
  info: "info",
  warn: "warning",
  error: "error",
  fatal: "fatal",
  panic: "fatal",
};

/** Takes the lines of both cores into the app's log while the front is open, since the front core hands them on. */
export const followCoreLogs = (isFrontOpen: Observable<boolean>, front: () => CoreClient): Subscription =>
  isFrontOpen
    .pipe(switchMap((isOpen) => (isOpen ? reopened(callStream((signal) => front().watchLogs({}, { signal }))) : EMPTY)))
    .subscribe(({ type, level, message }) => loggerOf(`core.${type}`)[levels[level] ?? "info"](message));
