/*
 * Checks how the two core ports are read, chosen and stored, with real files and a faked `tcp`.
 * Both tests share one device and one ports file, and each overwrites that file before it reads
 * it, so nothing is cleaned up between them.
 */
import { readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { of, throwError } from "rxjs";
import { afterAll, expect, test } from "vitest";
import { createDevice } from "../../../host/device/create_device.ts";
import type { Platform } from "../../core/platform/platform.ts";
import { loadGrpcPorts, moveGrpcPort } from "./grpc_ports.ts";

const device = createDevice();
afterAll(() => device.close());
const file = join(device.directory, "base/grpc_ports.json");

/** The real files, and a network on which something answers at these ports only. */
function platformWith(...busy: number[]): Platform {
  const platform = device.connect();
  const tcp: Platform["network"]["tcp"] = ({ host, port }) =>
    busy.includes(port) ? of({ kind: "open", local: { host, port } }) : throwError(() => new Error("refused"));
  return { ...platform, network: { ...platform.network, tcp } };
}

// In the third row 17078 is taken, so the front core goes on to 17080 while the background core
// keeps 17079. One bad value discards both ports: the text "17078" is no integer, so the valid
// 17079 beside it is chosen anew too and, being taken, becomes 17081. Port 80 fails because it is
// below 1024.
test.each([
  ['{"front": 2000, "background": 2001}', [], { front: 2000, background: 2001 }],
  ["", [], { front: 17078, background: 17079 }],
  ["", [17078], { front: 17080, background: 17079 }],
  ['{"front": 17078, "background": 17078}', [], { front: 17078, background: 17079 }],
  ['{"front": "17078", "background": 17079}', [17079], { front: 17078, background: 17081 }],
  ['{"front": 80, "background": 17079}', [], { front: 17078, background: 17079 }],
  ['{"front": 2000, "back', [], { front: 17078, background: 17079 }],
])("a ports file with %j, while %j are taken, gives %j", async (content, busy, ports) => {
  writeFileSync(file, content);
  expect(await loadGrpcPorts(platformWith(...busy))).toEqual(ports);
  expect(JSON.parse(readFileSync(file, "utf8"))).toEqual(ports);
});

test("a port that can't be bound is given up for the next free one of its row", async () => {
  const platform = platformWith(17080);
  // 17078 belongs to the front row, so the search begins two above it, finds 17080 taken and ends
  // at 17082.
  const moved = await moveGrpcPort(platform, { front: 17078, background: 17079 }, "front");
  expect(moved).toEqual({ front: 17082, background: 17079 });
  expect(await loadGrpcPorts(platform)).toEqual(moved);
  // 2000 is outside the background row, so the search restarts at 17079, which the front core
  // holds, and gives 17081.
  expect(await moveGrpcPort(platform, { front: 17079, background: 2000 }, "background")).toEqual({
    front: 17079,
    background: 17081,
  });
});
