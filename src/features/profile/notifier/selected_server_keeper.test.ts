import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { afterAll, expect, test } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { ConnectionForTest } from "../../../../testing/connection_for_test.ts";
import { valueOrThrow } from "../../../core/utils/result.ts";
import { mainOutboundsNotifierProvider } from "../../proxy/notifier/main_outbounds_notifier.ts";
import { activeProfileProvider } from "../data/active_profile.ts";
import { profileRepositoryProvider } from "../data/profile_repository.ts";
import { selectedServerKeeperProvider } from "./selected_server_keeper.ts";
import { updateProfileNotifierProvider } from "./update_profile_notifier.ts";

const device = createDevice();
device.scenarios.speed = 100;
const its = new ConnectionForTest(device.connect());
await its.load();
const { app } = its;

let left = 30;
const server = createServer((_, response) =>
  response.end(["a", "b", "c"].map((host) => `trojan://s@${host}.example:443#${host} ${left} GB`).join("\n")),
).listen(0, "127.0.0.1");
afterAll(async () => {
  server.close();
  app.dispose();
  await device.close();
});

test("the server that the user picked stays selected when updates rename it, whether the tunnel runs or not", async () => {
  app.listen(selectedServerKeeperProvider, () => {});
  const profiles = await app.read(profileRepositoryProvider.future);
  const url = `http://127.0.0.1:${(server.address() as AddressInfo).port}/s`;
  valueOrThrow(await profiles.upsertRemote(url, { activate: true }));
  await expect.poll(() => app.read(activeProfileProvider).value).toBeTruthy();
  const selected = () => app.read(mainOutboundsNotifierProvider).value?.items[0]?.selected;
  const update = async () => {
    left--;
    const id = app.read(activeProfileProvider).value?.id ?? "";
    expect(await app.read(updateProfileNotifierProvider(id).notifier).updateProfile({ isBulk: true })).toMatchObject({
      ok: true,
    });
  };
  await its.tap();
  await expect.poll(selected).toBe("lowest");
  valueOrThrow(await app.read(mainOutboundsNotifierProvider.notifier).select("select", "b 30 GB § 2"));
  await expect.poll(selected).toBe("b 30 GB § 2");
  await update();
  await expect.poll(selected).toBe("b 29 GB § 2");

  await its.tap();
  await expect.poll(selected).toBeUndefined();
  await update();
  await update();
  await its.tap();
  await expect.poll(selected).toBe("b 27 GB § 2");

  valueOrThrow(await app.read(mainOutboundsNotifierProvider.notifier).select("select", "lowest"));
  await expect.poll(selected).toBe("lowest");
  await update();
  await expect
    .poll(() => app.read(mainOutboundsNotifierProvider).value?.items[0]?.items.at(-1)?.tag)
    .toContain("26 GB");
  expect(selected()).toBe("lowest");
});
