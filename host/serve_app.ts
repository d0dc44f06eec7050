import { randomBytes } from "node:crypto";
import { once } from "node:events";
import { createServer, type IncomingMessage, type Server } from "node:http";
import type { AddressInfo } from "node:net";
import { WebSocketServer } from "ws";
import { controlPage } from "./control_page.ts";
import "./core/vpn_service.ts"; // loaded before the page asks for it
import type { DevelopmentDevice } from "./device/create_device.ts";
import { servePlatform } from "./device/serve_platform.ts";
import { builtPage, opensApp, sourcePage } from "./page_files.ts";

interface AppOptions {
  readonly device: DevelopmentDevice;
  /** Where the built page lies; without it the page comes from its sources. */
  readonly pageFolder?: string;
  /** Another one is taken when it isn't free. */
  readonly port?: number;
}

/** Serves the page, and the device to this page alone: any other site that is open in the browser could ask as well. */
export async function serveApp({ device, pageFolder, port = 0 }: AppOptions) {
  const token = randomBytes(32).toString("base64url");
  const server = createServer();
  const sockets = new WebSocketServer({ noServer: true });
  const page = pageFolder ? builtPage(pageFolder, token) : await sourcePage(server, token, device.directory);
  const control = controlPage(device, token);

  server.on("request", (request, response) => {
    response.setHeader("x-frame-options", "DENY"); // nobody taps the app through another site
    if (!isOwn(request)) response.writeHead(403).end();
    else if (request.url === "/device") control(request, response);
    else if (request.url === opensApp) response.writeHead(204).end(device.user.opensApp());
    else page.answer(request, response);
  });
  server.on("upgrade", (request, socket, head) => {
    socket.on("error", () => {}); // whoever asks may be gone before the answer
    const isOwnPage = isOwn(request) && request.headers.origin !== undefined;
    if (isOwnPage && !pageFolder && !request.url?.startsWith("/platform")) return; // the reloading of the sources answers
    if (!isOwnPage || request.url !== `/platform?token=${token}`) {
      return socket.end("HTTP/1.1 403 Forbidden\r\n\r\n", () => socket.destroy());
    }
    sockets.handleUpgrade(request, socket, head, (opened) => {
      const platform = device.connect();
      opened.on("error", () => {}); // its end follows
      opened.on("close", () => platform.disconnect());
      servePlatform(opened, platform);
    });
  });
  await listen(server, port);
  return {
    url: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    async close() {
      for (const socket of sockets.clients) socket.terminate();
      await page.close();
      server.closeAllConnections();
      await new Promise((resolve) => server.close(resolve));
    },
  };
}

async function listen(server: Server, port: number): Promise<void> {
  server.listen(port, "127.0.0.1");
  try {
    await once(server, "listening");
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== "EADDRINUSE") throw error;
    return listen(server, 0);
  }
}

/**
 * A foreign name that leads to this machine shows in Host, a foreign page in Origin, or in Sec-Fetch-Site when it only
 * embeds a picture or a script.
 */
function isOwn({ headers, socket }: IncomingMessage) {
  const { host = "", origin, "sec-fetch-site": site = "none", "sec-fetch-mode": mode } = headers;
  const isKnown = ["127.0.0.1", "localhost"].some((name) => host === `${name}:${socket.localPort}`);
  const isAskedHere = site === "none" || site === "same-origin" || mode === "navigate"; // links may stand anywhere
  return isKnown && isAskedHere && (origin === undefined || origin === `http://${host}`);
}
