/*
 * Compares 300 calls that pass through a WebSocket to the device with the same calls over a direct
 * gRPC connection. The server end of the socket is handed to `servePlatform`, and the client end
 * becomes the platform on which `CoreInterfaceMobile` works. The direct client comes after
 * `startFront`, with its port and credentials read from the device's base folder and the server's
 * key asked over the platform channel.
 */
import { once } from "node:events";
import { readFile } from "node:fs/promises";
import type { AddressInfo } from "node:net";
import { createClient } from "@connectrpc/connect";
import { createGrpcTransport } from "@connectrpc/connect-node";
import { WebSocket, WebSocketServer } from "ws";
import { createDevice } from "../host/device/create_device.ts";
import { servePlatform } from "../host/device/serve_platform.ts";
import { remotePlatform } from "../src/core/platform/remote_platform.ts";
import { CoreInterfaceMobile } from "../src/korvanecore/core_interface/core_interface_mobile.ts";
import { Core } from "../src/korvanecore/generated/kcore/core_pb.ts";
import { compare } from "./compare.ts";

const calls = 300;

/** A call to the core from the page, over its socket to the device, against the same call made by Node.js directly. */
export async function coreCalls() {
  const device = createDevice();
  // With port 0 the system picks a free port, which `address()` can tell only once the server
  // listens.
  const sockets = new WebSocketServer({ port: 0, host: "127.0.0.1" });
  sockets.on("connection", (socket) => servePlatform(socket, device.connect()));
  await once(sockets, "listening");
  const socket = new WebSocket(`ws://127.0.0.1:${(sockets.address() as AddressInfo).port}`);
  await once(socket, "open");
  const platform = remotePlatform(socket as unknown as globalThis.WebSocket);

  const link = new CoreInterfaceMobile(platform);
  await link.startFront();
  const { baseDir } = await platform.files.directories();
  const direct = createClient(
    Core,
    createGrpcTransport({
      baseUrl: `https://127.0.0.1:${JSON.parse(await readFile(`${baseDir}/grpc_ports.json`, "utf8")).front}`,
      nodeOptions: {
        cert: await readFile(`${baseDir}/grpc/client.crt`),
        key: await readFile(`${baseDir}/grpc/client.key`),
        ca: String(await platform.channels.invoke("com.korvane.app/method", "get_grpc_server_public_key")),
      },
    }),
  );

  const ask = async (core: typeof direct) => {
    // Each call waits for the answer to the one before, so the result is the sum of 300 round
    // trips: 600 ms would mean 2 ms a call.
    for (let i = 0; i < calls; i++) await core.getLANIP({});
  };
  await compare(`${calls} calls to the core`, { ours: () => ask(link.fgClient), yardstick: () => ask(direct) });

  // Closing the server doesn't end connections that are still open, so the client drops its own
  // first.
  socket.terminate();
  sockets.close();
  await device.close();
}
