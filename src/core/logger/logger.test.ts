import { beforeEach, expect, test } from "vitest";
import { UnexpectedFailure } from "../model/failure.ts";
import { formatRecord } from "./log_record.ts";
import { logRing } from "./log_ring.ts";
import { appLogger, loggerOf } from "./logger.ts";

beforeEach(() => {
  logRing.clear();
});

/** The lines without their time. */
const logged = () => logRing.view(null, "ALL", "").map((record) => formatRecord(record).replace(/^[\d:.]{12} /, ""));

test("a record is one line, which tells an error once and where it comes from", () => {
  const error = new Error("no route\n  to host");
  error.stack = `Error: no route
    at Socket.connect (node:net:1:2)
    at async ProxyRepository.select (http://127.0.0.1:17070/src/proxy_repository.ts?t=1:42:7)`;
  loggerOf("boot.bootstrap").debug("initializing [database]");
  const logger = appLogger("ProxyRepository");
  logger.warning("error selecting", error);
  logger.warning("error selecting: timed out", "timed out");
  expect(logged()).toEqual([
    "[DEBUG] [boot.bootstrap] initializing [database]",
    "[WARN] [app.ProxyRepository] error selecting  <-  ProxyRepository.select (proxy_repository.ts:42): Error: no route to host",
    "[WARN] [app.ProxyRepository] error selecting: timed out",
  ]);
});

test("a minified frame is no origin", () => {
  const error = new Error("no route");
  error.stack = "Error: no route\n    at t.n (http://127.0.0.1:17070/assets/first-load-a1.js:10:5210)";
  appLogger("X").warning("error selecting", error);
  expect(logged()).toEqual(["[WARN] [app.X] error selecting: Error: no route"]);
});

test("an error without a stack trace gets the place that logged it", () => {
  function connect() {
    appLogger("Connection").error("error connecting");
  }
  connect();
  expect(logged()).toEqual([expect.stringMatching(/error connecting {2}<- {2}connect \(logger\.test\.ts:\d+\)$/)]);
});

test("logging hides what links carry in secret, and never throws", () => {
  class BrokenFailure extends UnexpectedFailure {
    readonly name = "BrokenFailure";
    present(): never {
      throw new Error("never shown");
    }
    override toString(): never {
      throw new Error("no text");
    }
  }
  appLogger("X").info("get https://me:secret@a.example", new Error("https://a.example?token=secret"));
  appLogger("X").info("failed", new BrokenFailure());
  expect(logged().join()).not.toContain("secret");
  expect(logged()).toHaveLength(2);
});
