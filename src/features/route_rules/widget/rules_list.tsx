import { useMemo } from "react";
import { useWatch } from "../../../core/state/react.tsx";
import { LazyList } from "../../../core/widget/lists/lazy_list.tsx";
import type { Rule } from "../../../korvanecore/generated/config/route_rule_pb.ts";
import { rulesNotifierProvider } from "../data/rules_notifier.ts";
import { RuleTile } from "./rule_tile.tsx";

/** The rules in the order in which they decide. */
export function RulesList({ rules }: { rules: readonly Rule[] }) {
  const notifier = useWatch(rulesNotifierProvider.notifier);
  const items = useMemo(() => withKeys(rules), [rules]);
  return (
    <LazyList
      items={items}
      keyOf={({ key }) => key}
      rowHeight={104}
      gap={8}
      onMove={(from, to) => notifier.reorder(from, to)}
    >
      {({ rule }, dragHandle) => <RuleTile rule={rule} dragHandle={dragHandle} />}
    </LazyList>
  );
}

/** A moved rule stays the same row, which keeps the focus. Several may have the same name. */
function withKeys(rules: readonly Rule[]) {
  const counts = new Map<string, number>();
  return rules.map((rule) => {
    const { name = "" } = rule;
    const count = counts.get(name) ?? 0;
    counts.set(name, count + 1);
    return { rule, key: `${name} ${count}` };
  });
}
