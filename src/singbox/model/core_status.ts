/** Why the core or its service stopped. */
export const coreAlerts = [
  "requestVPNPermission",
  "requestNotificationPermission",
  "emptyConfiguration",
  "startCommandServer",
  "createService",
  "startService",
  "alreadyStarted",
  "startFailed",
  "serviceLost",
  "unknown",
] as const;

export type CoreAlert = (typeof coreAlerts)[number];
