import { once } from "node:events";
import { createServer, type RequestListener } from "node:http";
import type { AddressInfo } from "node:net";
import type { Endpoint } from "../../src/core/platform/network.ts";
import { portal, site } from "./provider_portal.ts";

/** Stand-ins for what the app reaches on the internet, by the names of their hosts. */
const services: Readonly<Record<string, RequestListener | undefined>> = {
  "portal.larkfell.example": portal,
  "larkfell.example": site,
};

let opening: Promise<Endpoint> | undefined;

/** Where the stand-in of a host listens; none for the names of the real internet. */
export async function standInFor(host: string): Promise<Endpoint | undefined> {
  if (!Object.hasOwn(services, host)) return undefined;
  opening ??= listen();
  return opening;
}

async function listen() {
  const server = createServer((request, response) => {
    const { hostname } = new URL(`http://${request.headers.host}`);
    const answer = Object.hasOwn(services, hostname) && services[hostname];
    if (answer) answer(request, response);
    else response.writeHead(421).end();
  });
  server.listen(0, "127.0.0.1").unref();
  await once(server, "listening");
  return { host: "127.0.0.1", port: (server.address() as AddressInfo).port };
}
