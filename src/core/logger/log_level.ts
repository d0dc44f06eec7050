/** By their stored names, each with its weight. */
export const logLevels = {
  ALL: 0,
  FINEST: 300,
  FINER: 400,
  FINE: 500,
  CONFIG: 700,
  INFO: 800,
  WARNING: 900,
  SEVERE: 1000,
  SHOUT: 1200,
  OFF: 2000,
} as const;

/** How much a record of the app's own log matters; the core has levels of its own. */
export type Level = keyof typeof logLevels;

const shortNames: Partial<Record<Level, string>> = {
  FINEST: "trace",
  FINER: "trace",
  FINE: "debug",
  CONFIG: "debug",
  WARNING: "warn",
  SEVERE: "error",
  SHOUT: "fatal",
};

export function shortName(level: Level): string {
  return shortNames[level] ?? level.toLowerCase();
}

export function isAtLeast(level: Level, minimum: Level): boolean {
  return logLevels[level] >= logLevels[minimum];
}
