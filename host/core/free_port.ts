import { randomInt } from "node:crypto";
import { once } from "node:events";
import { createServer } from "node:net";

/** For tests: a port that nobody listens on, and that the system gives to no connection meanwhile. */
export async function freePort(taken?: number): Promise<number> {
  const port = randomInt(13_000, 17_000);
  if (port === taken) return freePort(taken);
  const server = createServer().listen(port, "127.0.0.1");
  try {
    await once(server, "listening");
  } catch {
    return freePort(taken);
  }
  await new Promise((resolve) => server.close(resolve));
  return port;
}
