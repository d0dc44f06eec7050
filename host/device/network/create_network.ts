/*
 * Puts the device's network together from its HTTP, TCP and UDP parts and adds the lookup of host
 * names.
 */
import { lookup } from "node:dns/promises";
import type { Network } from "../../../src/core/platform/network.ts";
import { addressOfStandIn } from "../../outside/udp_services.ts";
import { httpRequest } from "./http_client.ts";
import type { Http2Client } from "./http2.ts";
import { asNetworkError } from "./network_error.ts";
import { openTcp } from "./tcp.ts";
import { openUdp } from "./udp.ts";

export const createNetwork = (http2: Http2Client): Network => ({
  request: (request, body) => httpRequest(http2, request, body),
  tcp: openTcp,
  udp: openUdp,
  async lookup(host, family) {
    const standIn = addressOfStandIn(host, family);
    // An address found this way is the whole answer, and the system's resolver isn't asked.
    if (standIn) return [standIn];
    try {
      // This calls the imported lookup, not the method around it.
      return (await lookup(host, { family, all: true })).map(({ address }) => address);
    } catch (error) {
      throw asNetworkError(error);
    }
  },
});
