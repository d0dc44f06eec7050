/** Whether only the listed apps go through the VPN, or all others. */
export const appProxyModes = ["include", "exclude"] as const;

export type AppProxyMode = (typeof appProxyModes)[number];
