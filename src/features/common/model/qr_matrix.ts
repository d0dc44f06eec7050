import encodeQR, { type ErrorCorrection } from "qr";

/** Whether each module is dark, row by row. */
type Modules = readonly (readonly boolean[])[];

interface QrMatrix {
  readonly modules: Modules;
  /** Whether a logo may cover its middle: from version 7 on, scanners need the alignment pattern there. */
  readonly hasLogo: boolean;
}

/** The most robust code whose modules are still easy to scan; null when the text is too long for any. */
export function makeQrCode(text: string): QrMatrix | null {
  const robust = encode(text, "quartile");
  if (robust && versionOf(robust) <= 10) return { modules: robust, hasLogo: versionOf(robust) <= 6 };
  const medium = encode(text, "medium");
  const modules = medium && versionOf(medium) <= 14 ? medium : (encode(text, "low") ?? medium);
  return modules && { modules, hasLogo: false };
}

/** As an SVG path, with one rectangle for all neighbours in a row. */
export function pathOf(modules: Modules, kind: "finder" | "data"): string {
  const isWanted = (row: number, column: number) =>
    modules[row]?.[column] === true && isFinder(modules.length, row, column) === (kind === "finder");
  let path = "";
  for (const row of modules.keys()) {
    for (let start = 0; start < modules.length; start++) {
      let end = start;
      while (isWanted(row, end)) end++;
      if (end > start) path += `M${start} ${row}h${end - start}v1H${start}z`;
      start = end;
    }
  }
  return path;
}

/** The squares in three corners. */
function isFinder(count: number, row: number, column: number) {
  const isTop = row < 7;
  const isLeft = column < 7;
  return (isTop && (isLeft || column >= count - 7)) || (isLeft && row >= count - 7);
}

const versionOf = (modules: Modules) => (modules.length - 17) / 4;

function encode(text: string, ecc: ErrorCorrection): Modules | null {
  try {
    const bordered = encodeQR(text, "raw", { ecc, encoding: "byte", border: 1 });
    return bordered.slice(1, -1).map((row) => row.slice(1, -1));
  } catch {
    return null; // no version holds it
  }
}
