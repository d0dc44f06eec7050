import { expect, it } from "vitest";
import { readableOsVersion } from "./readable_os_version.ts";

it.each([
  ['"Windows 10 Pro" 10.0 (Build 22631)', '"Windows 11 Pro" 10.0 (Build 22631)'],
  ['"Windows 10 Pro" 10.0 (Build 19045)', '"Windows 10 Pro" 10.0 (Build 19045)'],
  ["Windows 10.0 (Build 22631)", "Windows 10.0 (Build 22631)"],
  ["14", "14"],
])("%s reads %s", (text, readable) => expect(readableOsVersion(text)).toBe(readable));
