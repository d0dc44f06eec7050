import { randomInt } from "node:crypto";
import { once } from "node:events";
import { createServer } from "node:net";

/** A port that nobody listens on, and that meanwhile neither the system nor a device of another test takes. */
export async function freePort(taken?: number): Promise<number> {
  const port = randomInt(9000, 12_000);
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
