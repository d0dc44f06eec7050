/*
 * Gives a network whose calls each throw at once instead of returning anything.
 */
import type { Network } from "../../src/core/platform/network.ts";

export function createNetwork(): Network {
  const missing = () => {
    throw new Error("the device has no network yet");
  };
  return { request: missing, tcp: missing, udp: missing, serve: missing };
}
