/*
 * Tests that a server picked by the user stays picked when its subscription is updated or another
 * profile becomes active. A local HTTP server hands out subscriptions built from content, which
 * the tests replace before they have the app fetch again. The helpers add, update and select wait
 * for or check their result, so that a test can go on from a known state.
 */
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { afterAll, beforeEach, expect, test } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { ConnectionForTest } from "../../../../testing/connection_for_test.ts";
import { valueOrThrow } from "../../../core/utils/result.ts";
import { mainOutboundsNotifierProvider } from "../../proxy/notifier/main_outbounds_notifier.ts";
import { activeProfileProvider } from "../data/active_profile.ts";
import { profileRepositoryProvider } from "../data/profile_repository.ts";
import { selectedServerKeeperProvider } from "./selected_server_keeper.ts";
import { updateProfileNotifierProvider } from "./update_profile_notifier.ts";

const device = createDevice();
device.scenarios.speed = 20;
const its = new ConnectionForTest(device.connect());
its.slowCall = "HotReload"; // the new list comes before its answer
await its.load();
const { app } = its;
const profiles = await app.read(profileRepositoryProvider.future);
// Nothing else here reads the keeper, so this listener is what sets it to work.
app.listen(selectedServerKeeperProvider, () => {});

/** The links of each subscription, such as "a DE" for the server a.example with the name DE. */
let content: Readonly<Record<string, readonly string[]>>;
const server = createServer(({ url = "" }, response) =>
  response.end(content[url]?.map((link) => `trojan://s@${link.replace(" ", ".example:443#")}`).join("\n")),
);
// Port 0 lets the system choose a free one, which add reads back from the server.
await new Promise<void>((resolve) => void server.listen(0, "127.0.0.1", resolve));
beforeEach(async () => {
  // A tap switches the tunnel either way, so it is made only if a test left it running. The
  // servers vanish a little later, hence the wait.
  if (its.status?.isRunning) await its.tap();
  await expect.poll(selected).toBeUndefined();
});
afterAll(async () => {
  server.close();
  app.dispose();
  await device.close();
});

const outbounds = () => app.read(mainOutboundsNotifierProvider);
/** The selected server's host, or the group that picks one. */
const selected = () => {
  // The selected tag is looked up among the items of the first group. A group such as "lowest" has
  // no host to show, so its tag is given; without a running tunnel the result is undefined.
  const [main] = outbounds().value?.items ?? [];
  return main?.items.find(({ tag }) => tag === main.selected)?.host || main?.selected;
};
async function select(tag: string, expected: string) {
  valueOrThrow(await app.read(mainOutboundsNotifierProvider.notifier).select("select", tag));
  await expect.poll(selected).toBe(expected);
}
async function add(path: string): Promise<string> {
  const url = `http://127.0.0.1:${(server.address() as AddressInfo).port}${path}`;
  valueOrThrow(await profiles.upsertRemote(url, { activate: true }));
  // The active profile follows the repository with a delay; without the wait the id could be that
  // of the former one.
  await expect.poll(() => app.read(activeProfileProvider).value).toMatchObject({ url });
  return app.read(activeProfileProvider).value?.id ?? "";
}
async function update(id: string, newContent: typeof content) {
  content = newContent;
  const outcome = await app.read(updateProfileNotifierProvider(id).notifier).updateProfile({ isBulk: true });
  expect(outcome).toMatchObject({ ok: true });
}

test("the server that the user picked stays selected when updates rename it, whether the tunnel runs or not", async () => {
  // All three servers carry the same name, such as "30 GB", so their tags differ just by a number
  // at the end, and b.example is "30 GB § 2".
  const countDown = (left: number) => ({ "/s": ["a", "b", "c"].map((host) => `${host} ${left} GB`) });
  content = countDown(30);
  const id = await add("/s");
  await its.tap();
  await expect.poll(selected).toBe("lowest");
  await select("30 GB § 2", "b.example");
  await update(id, countDown(29));
  await expect.poll(() => outbounds().value?.items[0]?.selected).toBe("29 GB § 2");

  await its.tap();
  await expect.poll(selected).toBeUndefined();
  await update(id, countDown(28));
  // Two updates while the tunnel is off: the choice has to follow from 29 to 28 and on to 27
  // without a running core to ask.
  await update(id, countDown(27));
  await its.tap();
  await expect.poll(() => outbounds().value?.items[0]?.selected).toBe("27 GB § 2");
});

test("two profiles with servers of the same names don't take each other's", async () => {
  const [a, b, c] = ["a DE", "b DE", "c DE"] as const;
  content = { "/1": [a, b, c], "/2": [a, b, c] };
  const [first, second] = [await add("/1"), await add("/2")];
  await its.tap();
  await select("DE § 3", "c.example");
  valueOrThrow(await profiles.setAsActive(first));
  // The second profile was added last and is active at first, so c.example was picked there. The
  // first one has the same tags but starts with its own default.
  await expect.poll(selected).toBe("lowest");
  await select("DE § 2", "b.example");
  // Updates the profile that isn't active and puts c.example first. Its old tag "DE § 3" would now
  // fit b.example, so keeping the tag alone would select the wrong server.
  await update(second, { "/2": [c, a, b] });
  valueOrThrow(await profiles.setAsActive(second));
  await expect.poll(selected).toBe("c.example");
  valueOrThrow(await profiles.setAsActive(first));
  // The first profile still has its own choice after the other was updated and used.
  await expect.poll(selected).toBe("b.example");
});
