/*
 * Builds a VPN service in a fresh temporary folder, together with clients that identify themselves
 * by a certificate made for the fixture. The clients exist at once, but the service learns the
 * front port through setUp and the background port through start, so a test calls these before it
 * uses the matching client. It ends with close.
 */
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { createClient } from "@connectrpc/connect";
import { createGrpcTransport } from "@connectrpc/connect-node";
import { Scenarios } from "../host/core/scenarios.ts";
import { makeServerCertificate, type ServerCertificate } from "../host/core/server_certificate.ts";
import { VpnService, type VpnServiceSettings } from "../host/core/vpn_service.ts";
import { AppFolders } from "../host/device/app_folders.ts";
import { Hello } from "../src/korvanecore/generated/hello/hello_pb.ts";
import { Core } from "../src/korvanecore/generated/kcore/core_pb.ts";
import { freePort } from "./free_port.ts";

/** For tests: a VPN service with folders and ports of its own, and the app's clients of both cores. */
export async function createCores(settings?: Partial<VpnServiceSettings>) {
  const root = mkdtempSync(join(tmpdir(), "korvane-core-"));
  const { directories } = new AppFolders(root);
  const scenarios = new Scenarios();
  const service = new VpnService({ directories, scenarios, settings });
  const identity = await makeServerCertificate();
  const front = await freePort();
  // The front port is passed to the second search because the two ports must differ.
  const ports = { front, background: await freePort(front) };
  // Needed before any client is made, since it is the only authority that their connections
  // accept.
  const pinned = await service.serverCertificate();
  // A test can pass another certificate to connect as a client that the service was not told
  // about.
  const clientsOf = (port: number, own: ServerCertificate = identity) => {
    const transport = createGrpcTransport({
      baseUrl: `https://127.0.0.1:${port}`,
      nodeOptions: { cert: own.certificate, key: own.key, ca: pinned },
    });
    return { core: createClient(Core, transport), hello: createClient(Hello, transport) };
  };
  return {
    directories,
    scenarios,
    service,
    ports,
    clientsOf,
    front: clientsOf(ports.front).core,
    background: clientsOf(ports.background).core,
    setUp: () => service.setUp({ port: ports.front, clientCertificate: identity.certificate }),
    start: () => service.start({ port: ports.background, clientCertificate: identity.certificate }),
    async close() {
      // The service closes before its folder is removed, so it doesn't lose files while it still
      // runs.
      await service.close();
      rmSync(root, { recursive: true, force: true });
    },
  };
}
