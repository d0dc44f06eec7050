import { once } from "node:events";
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { json } from "node:stream/consumers";
import { afterAll, expect, test } from "vitest";
import { createDevice } from "../../../host/device/create_device.ts";
import { ExpectedFailure, ExpectedMeasuredFailure, UnexpectedFailure } from "../model/failure.ts";
import { ErrorReporter } from "./error_reporter.ts";

const device = createDevice();
const { network } = device.connect();
const received: unknown[] = [];
const server = createServer(async (request, response) => {
  received.push(await json(request));
  response.end();
}).listen(0, "127.0.0.1");
await once(server, "listening");
afterAll(() => Promise.all([server.close(), device.close()]));

const present = () => ({ type: "" });
class Cancelled extends ExpectedFailure {
  readonly name = "Cancelled";
  present = present;
}
class NoPermission extends ExpectedMeasuredFailure {
  readonly name = "NoPermission";
  present = present;
}
class Broken extends UnexpectedFailure {
  readonly name = "Broken";
  present = present;
}

test("only what nobody expected is sent, with what led to it, and only while it is switched on", async () => {
  const reporter = new ErrorReporter();
  await reporter.report("before the start");
  reporter.start(network, `http://127.0.0.1:${(server.address() as AddressInfo).port}/`);
  await reporter.report(new Cancelled());
  await reporter.report(new NoPermission());
  await reporter.report(new Broken(new RangeError("too far")));
  reporter.stop();
  await reporter.report("after the end");
  expect(received).toEqual([
    {
      error: "RangeError: too far",
      stackTrace: expect.stringContaining("error_reporter.test"),
      breadcrumbs: [expect.stringContaining("NoPermission(")],
    },
  ]);
});
