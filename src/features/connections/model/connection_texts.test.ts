import { create } from "@bufbuild/protobuf";
import { expect, test } from "vitest";
import { ConnectionSchema } from "../../../korvanecore/generated/kcore/connections_pb.ts";
import { connectionMatches, displayChain, programName } from "./connection_texts.ts";

const connection = create(ConnectionSchema, {
  id: "7f",
  network: "tcp",
  host: "News.example.org",
  process: "/data/app/base.apk",
  chain: ["select", "Berlin §hide§"],
});

test.each([
  ["", true],
  ["  NEWS ", true],
  ["hide", true],
  ["base.apk", true],
  ["tcp", false],
  ["7f", false],
])("the filter %j lets the connection through: %s", (query, isShown) => {
  expect(connectionMatches(connection, query)).toBe(isShown);
});

test.each([
  ["/data/app/base.apk", "base.apk"],
  ["C:\\Programs\\browser.exe\\", "browser.exe"],
  ["com.example.mail", "com.example.mail"],
  ["//", "//"],
  ["", ""],
])("the program of %j is called %j", (process, name) => {
  expect(programName(process)).toBe(name);
});

test("a chain names only the outbounds that are meant for the user", () => {
  expect(displayChain([" select ", "§hide§ warp", "Berlin § 2"])).toEqual(["select", "Berlin"]);
});
