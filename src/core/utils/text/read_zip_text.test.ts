import { strToU8, zipSync } from "fflate";
import { expect, test } from "vitest";
import { readZipText } from "./read_zip_text.ts";

/** The archive with the size that it claims for its only entry changed in both places. */
function claimSize(archive: Uint8Array, size: number): Uint8Array {
  const view = new DataView(archive.buffer);
  const directory = view.getUint32(archive.length - 22 + 16, true);
  view.setUint32(22, size, true);
  view.setUint32(directory + 24, size, true);
  return archive;
}

test("reads the texts in order and leaves out what an archiver adds", () => {
  const archive = zipSync({
    "b.txt": strToU8("second in the alphabet"),
    "a/": { "stored.txt": [strToU8("\ufeffstored"), { level: 0 }], "._a.txt": strToU8("x") },
    "__MACOSX\\c.txt": strToU8("x"),
    "full.txt": new Uint8Array(262_144).fill(0x61),
    "large.txt": new Uint8Array(262_145),
    "large_stored.txt": [new Uint8Array(262_145), { level: 0 }],
  });
  expect(readZipText(archive).split("\n#===\n")).toEqual(["second in the alphabet", "stored", "a".repeat(262_144)]);
});

test("an entry that inflates to far more than it claims is left out", () => {
  const archive = claimSize(zipSync({ "bomb.txt": new Uint8Array(3_000_000) }), 10);
  expect(readZipText(archive)).toBe("");
});

test("entries that are refused count towards the limit of the whole archive", () => {
  const archive = zipSync({ "a.txt": new Uint8Array(300_000), "b.txt": strToU8("last") });
  const directory = new DataView(archive.buffer).getUint32(archive.length - 22 + 16, true);
  const large = archive.subarray(directory, directory + 46 + "a.txt".length);
  const withCopies = (count: number) =>
    Buffer.concat([archive.subarray(0, directory), ...Array(count).fill(large), archive.subarray(directory)]);
  expect(readZipText(withCopies(20))).toBe("last");
  expect(readZipText(withCopies(300))).toBe("");
});

test("a damaged entry doesn't hide the others", () => {
  const archive = zipSync({ "a.txt": strToU8("first first first first"), "b.txt": strToU8("second") });
  archive.fill(0xff, 35, 45);
  expect(readZipText(archive)).toBe("second");
  expect(readZipText(archive.subarray(0, -10))).toBe("");
  expect(readZipText(strToU8("no archive"))).toBe("");
});
