export type LogLevel = "trace" | "debug" | "info" | "warn" | "error" | "fatal" | "panic";

/** How much the core logs; the app's own log has levels of its own. */
export const LogLevel = {
  values: ["trace", "debug", "info", "warn", "error", "fatal", "panic"] as readonly LogLevel[],

  /** What the user may pick. */
  choices: ["trace", "debug", "info", "warn", "error"] as readonly LogLevel[],
};
