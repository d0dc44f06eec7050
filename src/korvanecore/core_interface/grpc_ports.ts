import { infraLogger } from "../../core/logger/logger.ts";
import { isPortOpen } from "../../core/platform/is_port_open.ts";
import type { Platform } from "../../core/platform/platform.ts";

/** Where the two cores serve their API, on 127.0.0.1. */
export interface GrpcPorts {
  readonly front: number;
  readonly background: number;
}

/** Each core tries every second port from its first one, so that the two never pick the same. */
const firstPorts: GrpcPorts = { front: 17078, background: 17079 };
const lastPort = 65535;

const logger = infraLogger("GrpcPorts");

/** Loads the stored ports, so that a core that still runs is found again. Without any, it picks free ones. */
export async function loadGrpcPorts(platform: Platform): Promise<GrpcPorts> {
  try {
    const ports: unknown = JSON.parse(new TextDecoder().decode(await platform.files.read(await pathOf(platform))));
    if (arePorts(ports)) return { front: ports.front, background: ports.background };
  } catch {
    // An unreadable file is treated like one without valid ports.
  }
  logger.warning("the ports file is missing or damaged, choosing free ports");
  const front = await freePort(platform, firstPorts.front);
  return write(platform, { front, background: await freePort(platform, firstPorts.background) });
}

/** Replaces a port that the host could not bind with the next free one, and stores the result. */
export async function moveGrpcPort(platform: Platform, ports: GrpcPorts, which: keyof GrpcPorts): Promise<GrpcPorts> {
  const first = firstPorts[which];
  const isInSequence = ports[which] >= first && (ports[which] - first) % 2 === 0;
  return write(platform, {
    ...ports,
    [which]: await freePort(platform, isInSequence ? ports[which] + 2 : first, ports),
  });
}

/** Returns the first port on which nothing answers, trying `from` and then every second port. */
async function freePort({ network }: Platform, from: number, taken?: GrpcPorts) {
  for (let port = from; port <= lastPort; port += 2) {
    if (port !== taken?.front && port !== taken?.background && !(await isPortOpen(network, port))) return port;
  }
  throw new Error("no port is free");
}

async function write(platform: Platform, ports: GrpcPorts) {
  try {
    await platform.files.write(await pathOf(platform), new TextEncoder().encode(JSON.stringify(ports)));
  } catch (error) {
    logger.warning("the ports file could not be written", error);
  }
  return ports;
}

const pathOf = async ({ files }: Platform) => `${(await files.directories()).baseDir}/grpc_ports.json`;

function arePorts(value: unknown): value is GrpcPorts {
  const { front, background } = Object(value);
  return isPort(front) && isPort(background) && front !== background;
}

const isPort = (port: unknown) => Number.isInteger(port) && Number(port) >= 1024 && Number(port) <= lastPort;
