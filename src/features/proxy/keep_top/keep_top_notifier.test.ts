import { afterAll, beforeEach, expect, test, vi } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { startForTest } from "../../../core/start_up/start_for_test.ts";
import { valueOrThrow } from "../../../core/utils/result.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";
import { reconnectProvider } from "../../connection/notifier/reconnect.ts";
import { profileRepositoryProvider } from "../../profile/data/profile_repository.ts";
import type { ProfileEntity } from "../../profile/model/profile_entity.ts";
import { keepTopNotifierProvider } from "./keep_top_notifier.ts";

const device = createDevice();
const reconnect = vi.fn(async () => {});
const app = await startForTest(device.connect(), [reconnectProvider.overrideWith(() => ({ build: () => reconnect }))]);
const keepTop = app.read(keepTopNotifierProvider);
await app.read(korvaneCoreServiceProvider).setup();
const profiles = await app.read(profileRepositoryProvider.future);
afterAll(async () => {
  app.dispose();
  await device.close();
});
beforeEach(() => void reconnect.mockClear());

const addProfile = async () => valueOrThrow(await profiles.addLocal("trojan://s@vpn.example:443#A"));
const read = async (id: string) => valueOrThrow(await profiles.getById(id)) as ProfileEntity;

test("a choice is stored beside the others, and taken over by the tunnel of this profile alone", async () => {
  const other = await addProfile();
  const id = await addProfile();
  const stored = async () => (await read(id)).userOverride;

  await keepTop.setPinned(await read(id), "A", true);
  await keepTop.setKinds(await read(id), ["vless"], []);
  await keepTop.setTags(await read(id), ["A", "B"]);
  expect(await stored()).toMatchObject({ keepTopPinned: ["A"], keepTopProtocols: ["vless"], keepTags: ["A", "B"] });
  const picked = await read(id);
  await keepTop.set(picked, 10, { keepTopCountries: ["DE"] });
  expect(await stored()).toMatchObject({ keepTop: 10, keepTopPinned: ["A"], keepTopCountries: ["DE"] });
  expect(await stored()).not.toHaveProperty("keepTags");
  expect(reconnect).toHaveBeenCalledTimes(4);
  expect(reconnect).toHaveBeenLastCalledWith(expect.objectContaining({ id, userOverride: await stored() }));

  const chosen = await stored();
  await keepTop.wakeAll(picked);
  expect(reconnect.mock.lastCall).toMatchObject([{ userOverride: { keepTop: -1, keepTopPinned: ["A"] } }]);
  await keepTop.restore(picked);
  expect(reconnect.mock.lastCall).toEqual([picked]);
  expect(await stored()).toEqual(chosen);
  reconnect.mockClear();

  await keepTop.setPinned(picked, "A", true);
  await keepTop.set(await read(other), 3);
  expect((await read(other)).userOverride).toMatchObject({ keepTop: 3 });
  expect(reconnect).not.toHaveBeenCalled();
});
