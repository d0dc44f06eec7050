import { readFile } from "node:fs/promises";
import type { RequestListener, Server } from "node:http";
import { extname, join, normalize } from "node:path";

/** Answers for the files of the page, whose HTML gets the token with which it opens the socket. */
interface PageFiles {
  readonly answer: RequestListener;
  close(): Promise<void>;
}

const types: Readonly<Record<string, string>> = {
  ".css": "text/css",
  ".html": "text/html; charset=utf-8",
  ".js": "text/javascript",
  ".json": "application/json",
  ".png": "image/png",
  ".svg": "image/svg+xml",
  ".txt": "text/plain; charset=utf-8",
  ".wasm": "application/wasm",
  ".webp": "image/webp",
  ".woff2": "font/woff2",
};

/** The page as it was built. An address without an ending is a place in the app. */
export const builtPage = (folder: string, token: string): PageFiles => ({
  async answer(request, response) {
    try {
      const path = normalize(decodeURIComponent(new URL(request.url ?? "", "http://page").pathname));
      const file = extname(path) ? path : "/index.html";
      const content = await readFile(join(folder, file));
      response.setHeader("content-type", types[extname(file)] ?? "application/octet-stream");
      response.end(extname(file) === ".html" ? withToken(String(content), token) : content);
    } catch {
      response.writeHead(404).end();
    }
  },
  async close() {},
});

/** The page from its sources; it reloads when they change, but not for what the app writes to the device's files. */
export async function sourcePage(server: Server, token: string, deviceFiles: string): Promise<PageFiles> {
  const { createServer } = await import("vite"); // takes long to load, and the built page needs none of it
  const vite = await createServer({
    server: { middlewareMode: true, ws: { server }, cors: false, watch: { ignored: `${deviceFiles}/**` } },
    plugins: [{ name: "device-token", transformIndexHtml: (html) => withToken(html, token) }],
  });
  return { answer: vite.middlewares, close: () => vite.close() };
}

/** Is asked for when the user touches the page, which brings back an app that they have left. */
export const opensApp = "/device/app";

const withToken = (html: string, token: string) =>
  html.replace(
    "<head>",
    `<head><meta name="device-token" content="${token}">
    <script>
      for (const touch of ["pointerdown", "keydown"]) addEventListener(touch, () => navigator.sendBeacon("${opensApp}"));
    </script>`,
  );
