import { once } from "node:events";
import { createServer, type RequestListener } from "node:http";
import type { AddressInfo } from "node:net";
import type { Endpoint } from "../../src/core/platform/network.ts";
import { appLists } from "./app_lists.ts";
import { freeProfiles } from "./free_profiles.ts";
import { leakTestServices, type Way } from "./leak_test_services.ts";
import { portal, site } from "./provider_portal.ts";

/** Stand-ins for what the app reaches on the internet, by the names of their hosts. */
const services: Readonly<Record<string, (way: Way) => RequestListener>> = {
  "code.example": () => freeProfiles,
  "raw.code.example": () => appLists,
  "portal.larkfell.example": () => portal,
  "larkfell.example": () => site,
  ...leakTestServices,
};

/** A DNS test makes up names below that of its service. */
const serviceOf = (host: string) =>
  Object.hasOwn(services, host)
    ? services[host]
    : Object.entries(leakTestServices).find(([name]) => host.endsWith(`.${name}`))?.[1];

const open = new Map<Way, Promise<Endpoint>>();

/** Where the stand-in of a host listens; none for the names of the real internet. */
export async function standInFor(host: string, way: Way): Promise<Endpoint | undefined> {
  if (!serviceOf(host)) return undefined;
  const endpoint = open.get(way) ?? listen(way);
  open.set(way, endpoint);
  return endpoint;
}

async function listen(way: Way) {
  const server = createServer((request, response) => {
    const { hostname } = new URL(`http://${request.headers.host}`);
    const service = serviceOf(hostname);
    if (service) service(way)(request, response);
    else response.writeHead(421).end();
  });
  server.listen(0, "127.0.0.1").unref();
  await once(server, "listening");
  return { host: "127.0.0.1", port: (server.address() as AddressInfo).port };
}
