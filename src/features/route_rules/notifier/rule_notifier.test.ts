import { afterEach, expect, it } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { startForTest } from "../../../../testing/start_for_test.ts";
import { Outbound } from "../../../korvanecore/generated/config/route_rule_pb.ts";
import { rulesNotifierProvider } from "../data/rules_notifier.ts";
import { genericListNotifierProvider } from "./generic_list_notifier.ts";
import { isRuleEditedProvider, ruleNotifierProvider } from "./rule_notifier.ts";

const device = createDevice();
afterEach(() => device.close());

it("edits a copy of the rule, and knows when there is nothing to save", async () => {
  const app = await startForTest(device.connect());
  app.listen(ruleNotifierProvider(null), () => {});
  const { name } = await app.read(ruleNotifierProvider(null).future);
  expect(name).toMatch(/^Rule [1-9]\d{3}$/);
  await app.read(ruleNotifierProvider(null).notifier).save();

  const isEdited: boolean[] = [];
  app.listen(isRuleEditedProvider(0), (_, next) => isEdited.push(next));
  const rule = app.read(ruleNotifierProvider(0).notifier);
  await app.read(ruleNotifierProvider(0).future);
  rule.update("outbound", Outbound.block);
  rule.update("outbound", Outbound.direct);

  const list = genericListNotifierProvider({ orderId: 0, ruleEnum: "domain" });
  app.listen(list, () => {});
  const domains = app.read(list.notifier);
  for (const domain of ["a", "b", "b", "c"]) domains.add(domain);
  domains.update(0, "c");
  domains.update(1, "d");
  domains.remove(0);
  expect(app.read(list)).toEqual(["d", "c"]);
  const stored = async () => (await app.read(rulesNotifierProvider.future))[0];
  expect(await stored()).toMatchObject({ name, enabled: true, domains: [] });

  await rule.save();
  expect(await stored()).toMatchObject({ name, domains: ["d", "c"] });
  domains.reset();
  await rule.save();
  expect(isEdited).toEqual([true, false, true, false, true, false]);
});
