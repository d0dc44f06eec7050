export type ChainStatus = "off" | "extraSecurity" | "unblocker";

/** Which hop the tunnel is chained through; never two at once. */
export const ChainStatus = {
  names: { off: "off", extraSecurity: "extra_security", unblocker: "unblocker" } as const,
};
