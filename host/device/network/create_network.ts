import type { Network } from "../../../src/core/platform/network.ts";
import { httpRequest } from "./http_client.ts";
import { serveHttp } from "./http_server.ts";
import type { Http2Client } from "./http2.ts";
import { openTcp } from "./tcp.ts";
import { openUdp } from "./udp.ts";

export const createNetwork = (http2: Http2Client): Network => ({
  request: (request, body) => httpRequest(http2, request, body),
  tcp: openTcp,
  udp: openUdp,
  serve: serveHttp,
});
