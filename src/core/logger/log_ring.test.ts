import { expect, test } from "vitest";
import { logCategories } from "./log_category.ts";
import type { LogRecord } from "./log_record.ts";
import { LogRing } from "./log_ring.ts";

const record = (message: string, rest: Partial<LogRecord> = {}): LogRecord => ({
  level: "INFO",
  loggerName: "app.X",
  message,
  time: new Date(),
  ...rest,
});

test("keeps the latest records and counts every change", () => {
  const ring = new LogRing(3);
  for (const message of ["1", "2", "3", "4", "5"]) ring.add(record(message));
  expect(ring.view(null, "ALL", "").map(({ message }) => message)).toEqual(["3", "4", "5"]);
  expect(ring.changes).toBe(5);
  ring.capacity = 1;
  expect(ring.view(null, "ALL", "").map(({ message }) => message)).toEqual(["5"]);
  ring.clear();
  expect([ring.length, ring.changes]).toEqual([0, 7]);
});

test("shows what passes the category, the level and the text", () => {
  const ring = new LogRing(10);
  ring.add(record("Connected"));
  ring.add(record("Connected", { loggerName: "core.singbox" }));
  ring.add(record("connected"));
  ring.add(record("Connected", { level: "FINE" }));
  expect(ring.view("app", "INFO", "Conn")).toEqual([expect.objectContaining({ loggerName: "app.X", level: "INFO" })]);
});

test.each([
  ["boot.bootstrap", "boot"],
  ["infra.Db", "app"],
  ["core.service", "core"],
  ["core.singbox", "singbox"],
])("%s belongs to %s alone", (loggerName, category) => {
  const matching = Object.entries(logCategories).filter(([, { matches }]) => matches(loggerName));
  expect(matching.map(([name]) => name)).toEqual([category]);
});
