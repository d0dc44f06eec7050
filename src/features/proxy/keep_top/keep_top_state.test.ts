/*
 * Runs `keepTopState` against made-up profiles and compares the fields that matter in each case.
 * `stateOf` turns a row's user override and group numbers into proxies, outbound infos and a
 * profile, and hands them over together. The table then covers the modes and the two ways to get
 * no state at all.
 */
import { create } from "@bufbuild/protobuf";
import { expect, test } from "vitest";
import { OutboundInfoSchema } from "../../../korvanecore/generated/kcore/outbounds_pb.ts";
import type { ProfileEntity } from "../../profile/model/profile_entity.ts";
import type { UserOverride } from "../../profile/model/user_override.ts";
import { type KeepTopState, keepTopState } from "./keep_top_state.ts";

/** Of the first ones that are awake all answer, of the sleeping ones none. */
function stateOf(choices: UserOverride, group: { total?: number; awake?: number; picking?: boolean }) {
  // `awake` falls back to `total`, so a row that leaves it out has no sleeping proxy.
  const { total = 30, awake = total, picking = false } = group;
  const tags = Array.from({ length: total }, (_, index) => `Proxy ${index}`);
  // The first 10 are vless and the other 20 trojan, so a choice of "VLESS" leaves 10 of 30
  // eligible, whatever its case.
  const proxies = tags.map((tag, index) => ({ tag, type: index < 10 ? "vless" : "trojan", transport: "tcp" }));
  const items = tags.map((tag, index) => ({ tag, resting: index >= awake, urlTestDelay: index < awake ? 90 : 65_000 }));
  // The core's own groups are awake and answer too. With 5 awake proxies, `running` would be 7 if
  // `keepTopState` counted them.
  const own = ["lowest", "balance"].map((tag) => ({ tag, tagDisplay: tag, isGroup: true, urlTestDelay: 90 }));
  const infos = [...own, ...items].map((info) => create(OutboundInfoSchema, info));
  const profile = { userOverride: choices, populatedHeaders: null } as ProfileEntity;
  return keepTopState(profile, proxies, { items: infos, keepTopPicking: picking });
}

const tags = { keepTags: ["Proxy 1"] };
// A row's `state` names just the fields it is about; `undefined` stands for no state.
test.each<[choices: UserOverride, group: Parameters<typeof stateOf>[1], state: Partial<KeepTopState> | undefined]>([
  [{}, { total: 5 }, undefined],
  [{ keepTop: 5 }, { total: 0 }, undefined],
  [{}, { awake: 5 }, { mode: "top", running: 5, eligible: 30, kept: 5, answering: 5, failed: 25 }],
  [{}, { awake: 3 }, { mode: "short", running: 3, kept: 5 }],
  [{}, { awake: 12, picking: true }, { mode: "top", isPicking: true, running: 30 }],
  [{ keepTop: -1 }, {}, { mode: "all", isActive: false, running: 30 }],
  [{ keepTop: 100 }, {}, { mode: "all", isActive: false, running: 30 }],
  [{ keepTop: -2 }, { awake: 20 }, { mode: "working", running: 20, kept: 0 }],
  [{ keepTop: -1, keepTopCountries: ["DE"] }, { awake: 4 }, { mode: "working", running: 4 }],
  [{ keepTop: -1, keepTopProtocols: ["VLESS"] }, { awake: 10 }, { mode: "all", isActive: true, eligible: 10 }],
  [tags, { awake: 1, picking: true }, { mode: "chosen", isPicking: false, running: 1, eligible: 30 }],
  [{ ...tags, keepTopCountries: ["DE"] }, {}, { mode: "all", isActive: false }],
])("%j with %j is %j", (choices, group, state) => {
  const actual = stateOf(choices, group);
  // `toMatchObject` ignores fields that the row doesn't name, so these stay unchecked there.
  if (state) expect(actual).toMatchObject(state);
  else expect(actual).toBeUndefined();
});
