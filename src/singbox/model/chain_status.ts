/** Which hop the tunnel is chained through; never two at once. The names are those that the core knows. */
export const chainStatuses = { off: "off", extraSecurity: "extra_security", unblocker: "unblocker" } as const;

export type ChainStatus = keyof typeof chainStatuses;
