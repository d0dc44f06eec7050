import { createHash } from "node:crypto";
import type { MessageInitShape } from "@bufbuild/protobuf";
import type { IpInfoSchema } from "../../../src/korvanecore/generated/kcore/outbounds_pb.ts";

type Place = MessageInitShape<typeof IpInfoSchema>;

/** What the stand-in makes up about a proxy, always the same for the same tag. */
export interface InventedFacts {
  readonly server: Place;
  readonly exit: Place;
  /** Milliseconds; each test differs a little from the one before. */
  delay(test: number): number;
  /** Bytes per second. */
  readonly uploadSpeed: bigint;
  readonly downloadSpeed: bigint;
}

const places: readonly Place[] = [
  { countryCode: "DE", region: "Hesse", city: "Frankfurt", latitude: 50.11, longitude: 8.68 },
  { countryCode: "NL", region: "North Holland", city: "Amsterdam", latitude: 52.37, longitude: 4.9 },
  { countryCode: "FR", region: "Île-de-France", city: "Paris", latitude: 48.86, longitude: 2.35 },
  { countryCode: "GB", region: "England", city: "London", latitude: 51.51, longitude: -0.13 },
  { countryCode: "US", region: "New York", city: "New York", latitude: 40.71, longitude: -74.01 },
  { countryCode: "CA", region: "Ontario", city: "Toronto", latitude: 43.65, longitude: -79.38 },
  { countryCode: "TR", region: "Istanbul", city: "Istanbul", latitude: 41.01, longitude: 28.98 },
  { countryCode: "JP", region: "Tokyo", city: "Tokyo", latitude: 35.68, longitude: 139.69 },
];

export function inventedFacts(tag: string): InventedFacts {
  const bytes = createHash("sha256").update(tag).digest();
  const number = (offset: number, below: number) => bytes.readUInt32BE(offset) % below;
  const home = placeOf(flagIn(tag)) ?? places[number(0, places.length)];
  const away = number(4, 4) === 0 ? places[number(8, places.length)] : home;
  const network = { asn: 64496 + number(12, 16), org: "Example Networks" };
  return {
    // Both ranges are kept for documentation: the addresses belong to nobody.
    server: { ...home, ...network, ip: `198.51.100.${1 + number(16, 254)}` },
    exit: { ...away, ...network, ip: `203.0.113.${1 + number(20, 254)}` },
    delay: (test) => 40 + number(24, 380) + ((7 * test) % 20),
    uploadSpeed: BigInt(50_000 + number(12, 3_000_000)),
    downloadSpeed: BigInt(100_000 + number(16, 12_000_000)),
  };
}

/** The country code of the first flag in a proxy's name. */
function flagIn(tag: string) {
  const letters = tag.match(/[\u{1F1E6}-\u{1F1FF}]{2}/u)?.[0];
  return letters && [...letters].map((letter) => String.fromCharCode((letter.codePointAt(0) ?? 0) - 0x1f1a5)).join("");
}

function placeOf(countryCode: string | undefined): Place | undefined {
  return countryCode ? (places.find((place) => place.countryCode === countryCode) ?? { countryCode }) : undefined;
}
