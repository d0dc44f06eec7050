import type { OutboundGroupList, ServerUpgrade } from "../../../korvanecore/generated/kcore/outbounds_pb.ts";

/** What servers have to do before the core drops its support, each thing once. */
export function serverUpgradesOf({ items, chainHop }: OutboundGroupList): readonly ServerUpgrade[] {
  const upgrades = new Map<string, ServerUpgrade>();
  const outdated = items.flatMap((group) => group.items.filter(({ needsUpgrade }) => needsUpgrade.length > 0));
  for (const { needsUpgrade } of [...outdated, ...(chainHop ? [chainHop] : [])]) {
    for (const upgrade of needsUpgrade) if (!upgrades.has(upgrade.id)) upgrades.set(upgrade.id, upgrade);
  }
  return [...upgrades.values()];
}
