/*
 * Checks the tone and the place of an address on a few telling combinations of facts.
 */
import { create, type MessageInitShape } from "@bufbuild/protobuf";
import { expect, it } from "vitest";
import { ServiceCheckAddressSchema } from "../../../korvanecore/generated/kcore/service_check_pb.ts";
import { ServiceCheckAddressKinds } from "./service_check_address_kinds.ts";

// Berlin is city and region but is named once; a full country name wins over its code; Tor
// outweighs mobile; the basic source stays unjudged despite a VPN flag.
it.each<[MessageInitShape<typeof ServiceCheckAddressSchema>, tone: string, place: string]>([
  [{ city: "Berlin", region: "Berlin", countryCode: "DE" }, "success", "Berlin, DE"],
  [{ mobile: true, country: "Iran", countryCode: "IR" }, "success", "Iran"],
  [{ tor: true, mobile: true }, "warning", ""],
  [{ vpn: true, source: "cloudflare.com" }, "primary", ""],
])("%o is judged %s", (facts, tone, place) => {
  // Fields that a row doesn't set get their defaults, empty strings and false.
  const address = create(ServiceCheckAddressSchema, facts);
  expect([ServiceCheckAddressKinds.tone(address), ServiceCheckAddressKinds.place(address)]).toEqual([tone, place]);
});
