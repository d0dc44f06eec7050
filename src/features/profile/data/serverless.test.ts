/*
 * Checks how a configuration and the header kept from the subscription together decide whether a
 * profile counts as serverless. Each row is marked by withServerless and read back by
 * isServerless, so the two have to agree on the form of the mark.
 */
import type { JsonValue } from "@bufbuild/protobuf";
import { expect, test } from "vitest";
import type { LocalProfileEntity } from "../model/profile_entity.ts";
import { isServerless, withServerless } from "./serverless.ts";

const profile = (serverless?: JsonValue): LocalProfileEntity => ({
  type: "local",
  id: "a",
  active: true,
  name: "A",
  lastUpdate: new Date(),
  populatedHeaders: serverless === undefined ? null : { serverless },
  userOverride: null,
  pinned: false,
});

const direct = { type: "direct", tls_fragment: { enabled: true } };
// A readable configuration outweighs the header: "true" loses against a vless outbound. Without a
// list of outbounds, as in { endpoints: [] }, the header decides, and " True " passes despite its
// spaces and capital.
test.each<[config: unknown, said: JsonValue | undefined, isOne: boolean]>([
  [{ outbounds: [direct] }, undefined, true],
  [{ outbounds: [{ type: "direct" }, { type: "direct", finalmask: { tcp: [] } }] }, undefined, true],
  [{ outbounds: [{ type: "direct", finalmask: {} }] }, "true", false],
  [{ outbounds: [direct, { type: "vless" }] }, "true", false],
  [{ outbounds: [direct], endpoints: [{ type: "wireguard" }] }, true, false],
  [{ endpoints: [] }, " True ", true],
  ["korvane-enc:…", "1", true],
  ["korvane-enc:…", "yes", false],
])("%j of a subscription that says %j works without a server: %s", (config, said, isOne) => {
  const marked = withServerless(profile(said), typeof config === "string" ? config : JSON.stringify(config));
  expect(isServerless(marked)).toBe(isOne);
  // A mark that doesn't hold is left out, not stored as false.
  expect(marked.populatedHeaders).toEqual(isOne ? { serverless: true } : {});
});
