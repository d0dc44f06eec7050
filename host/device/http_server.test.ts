/*
 * Tests the HTTP server over real connections on this machine. serve subscribes to a server,
 * learns its address from the "open" event and passes later events to the test's handler. What has
 * to be ended, the device and each subscription, is gathered in ends and run after the tests.
 */
import { once } from "node:events";
import { truncateSync } from "node:fs";
import { connect } from "node:net";
import { join } from "node:path";
import { lastValueFrom } from "rxjs";
import { afterAll, expect, it } from "vitest";
import type { ServerRequest } from "../../src/core/platform/http_server.ts";
import { createDevice } from "./create_device.ts";

const device = createDevice();
const { httpServer, files } = device.connect();
const { tempDir } = await files.directories();
const ends: (() => unknown)[] = [() => device.close()];
afterAll(() => Promise.all(ends.map((end) => end())));

/** Gives the address of a server that answers as told. */
const serve = (handle: (request: ServerRequest) => void) =>
  new Promise<string>((resolve, reject) => {
    // Port 0 lets the system choose a free one, which the "open" event then tells.
    const serving = httpServer.serve({ host: "127.0.0.1", port: 0 }).subscribe({
      next: (event) => (event.kind === "open" ? resolve(`http://127.0.0.1:${event.local.port}`) : handle(event)),
      error: reject,
    });
    ends.push(() => serving.unsubscribe());
  });

it("hands requests over as they came, and reads no more of them than is wanted", async () => {
  const url = await serve(async ({ id, method, target }) => {
    // The limit of 5 lets "12345" through whole, while "123456" gives null and so a 413.
    const body = await httpServer.readBody(id, 5);
    const headers = [["X-Target", `${method} ${target}`]] as const;
    await httpServer.answer(id, body ? { status: 201, headers, body } : { status: 413 });
  });
  const answer = await fetch(`${url}/a%2Fb?c`, { method: "POST", body: "12345" });
  expect([answer.status, answer.headers.get("x-target"), await answer.text()]).toEqual([201, "POST /a%2Fb?c", "12345"]);

  expect((await fetch(url, { method: "POST", body: "123456" })).status).toBe(413);
  // A stream has no length to announce, so the server finds out only while it reads. The 413 has
  // to arrive although most of the 500,000 bytes are still unread.
  const unannounced = new Blob(["1".repeat(500_000)]).stream();
  const options = { method: "POST", body: unannounced, duplex: "half" } as RequestInit;
  expect((await fetch(url, options)).status).toBe(413);

  // The first server still listens on this port, so the second one can't.
  const taken = httpServer.serve({ host: "127.0.0.1", port: Number(new URL(url).port) });
  await expect(lastValueFrom(taken)).rejects.toMatchObject({ code: "port_in_use" });
});

it("sends files, and knows which of them arrived", async () => {
  const file = join(tempDir, "big.log");
  await files.write(file, new TextEncoder().encode("first"));
  // Lengthens the five bytes to 20,000,000, filled up with zeros, so that an answer is still under
  // way when the client leaves.
  truncateSync(file, 20_000_000);
  const outcomes: Promise<unknown>[] = [];
  const url = await serve(({ id, target }) => {
    const outcome = httpServer.answer(id, { status: 200, file: target === "/" ? file : target });
    // A file that can't be opened rejects before anything is sent, so the same request can still
    // be answered with 500. Its outcome is then the error's code.
    outcomes.push(outcome.catch(({ code }) => httpServer.answer(id, { status: 500 }).then(() => code)));
  });
  const whole = await (await fetch(url)).arrayBuffer();
  expect(whole.byteLength).toBe(20_000_000);
  const head = await fetch(url, { method: "HEAD" });
  expect(head.headers.get("content-length")).toBe("20000000");

  const leaving = connect(Number(new URL(url).port), "127.0.0.1");
  leaving.write("GET / HTTP/1.1\r\nHost: a\r\n\r\n");
  // The first bytes show that the answer has begun, so the client leaves in the middle of it.
  await once(leaving, "data");
  leaving.destroy();
  await expect.poll(() => outcomes.length).toBe(3);

  const slow = await fetch(url);
  // fetch returns once the headers are there, and they promise 20,000,000 bytes. With the file cut
  // to half, the rest can't come and reading the body has to fail.
  truncateSync(file, 10_000_000);
  await expect(slow.arrayBuffer()).rejects.toThrow();
  expect((await fetch(`${url}/etc/passwd`)).status).toBe(500);
  // In order: the whole file, the HEAD request, the client that left, the shortened file and the
  // path outside the app.
  expect(await Promise.all(outcomes)).toEqual([true, true, false, false, "outside_app"]);
});
