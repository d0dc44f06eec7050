import decodeQR from "qr/decode.js";
import { expect, it } from "vitest";
import { makeQrCode } from "./qr_matrix.ts";
import { qrSizes } from "./qr_sizes.ts";

it.for([
  ["a short text", 74, 41, true],
  ["one with an alignment pattern in its middle", 75, 45, false],
  ["the longest that is most robust", 151, 57, false],
  ["one that needs many modules", 152, 49, false],
  ["one that needs more than are easy to scan", 363, 65, false],
] as const)("%s can be scanned", ([, length, count, hasLogo]) => {
  const text = "x".repeat(length);
  const code = makeQrCode(text);
  expect(code).toMatchObject({ hasLogo, modules: { length: count } });
  expect(read(code?.modules ?? [])).toBe(text);
});

it("gives up on a text that no code holds", () => {
  expect(makeQrCode("x".repeat(2954))).toBeNull();
});

it.for([
  [21, 208, undefined, 3, 26 / 3, 16],
  [177, 208, 344, 2, 1.5, 12],
] as const)("%i modules in %i pixels are whole device pixels", ([count, size, maxWidth, ratio, module, quiet]) => {
  expect(qrSizes(count, size, maxWidth, ratio)).toEqual({ module, quiet });
});

/** As a camera sees it, with white around. */
function read(modules: readonly (readonly boolean[])[]) {
  const scale = 4;
  const side = (modules.length + 8) * scale;
  const data = new Uint8Array(side * side * 4).fill(255);
  for (let y = 0; y < side; y++) {
    for (let x = 0; x < side; x++) {
      if (modules[Math.floor(y / scale) - 4]?.[Math.floor(x / scale) - 4])
        data.fill(0, (y * side + x) * 4, (y * side + x) * 4 + 3);
    }
  }
  return decodeQR({ width: side, height: side, data });
}
