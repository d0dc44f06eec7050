/** Who speaks: start-up, the app, the core, or the engine inside the core. */
export const logCategories = {
  boot: { label: "boot", matches: (loggerName: string) => loggerName.startsWith("boot.") },
  app: { label: "app", matches: (loggerName: string) => !/^(boot|core)\./.test(loggerName) },
  core: { label: "core", matches: (loggerName: string) => /^core\.(?!singbox$)/.test(loggerName) },
  singbox: { label: "sing-box", matches: (loggerName: string) => loggerName === "core.singbox" },
};

export type LogCategory = keyof typeof logCategories;
