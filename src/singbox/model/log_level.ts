/** How much the core logs. */
export const LogLevel = {
  values: ["trace", "debug", "info", "warn", "error", "fatal", "panic"] as const,

  /** What the user may pick. */
  choices: ["trace", "debug", "info", "warn", "error"] as const,
};

export type LogLevel = (typeof LogLevel.values)[number];
