import { afterAll, expect, test, vi } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { answerForTest } from "../../../../testing/answer_for_test.ts";
import { startForTest } from "../../../../testing/start_for_test.ts";
import { stub } from "../../../../testing/stub.ts";
import { valueOrThrow } from "../../../core/utils/result.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";
import { reconnectProvider } from "../../connection/notifier/reconnect.ts";
import { activeProfileProvider } from "../data/active_profile.ts";
import { profilePathResolverProvider } from "../data/profile_path_resolver.ts";
import { profileRepositoryProvider } from "../data/profile_repository.ts";
import { ovpnPromptProvider } from "./ovpn_prompt.ts";

const device = createDevice();
device.scenarios.speed = 200;
const reconnect = vi.fn(async () => {});
const app = await startForTest(device.connect(), [stub(reconnectProvider, () => reconnect)]);
afterAll(async () => {
  app.dispose();
  await device.close();
});

test("what an OpenVPN server of a running tunnel wants is asked for once, and kept in the profile", async () => {
  const core = app.read(korvaneCoreServiceProvider);
  await core.setup();
  const profiles = await app.read(profileRepositoryProvider.future);
  const content =
    "client\nremote vpn.example 1194\nauth-user-pass\n<ca>\nx\n</ca>\n<auth-user-pass>\nme\nold\n</auth-user-pass>";
  const other = valueOrThrow(await profiles.addLocal(content));
  const id = valueOrThrow(await profiles.addLocal(content));
  const endpoint = async (of = id) => JSON.parse(valueOrThrow(await profiles.getRawConfig(of))).endpoints[0];
  const activate = async (profile: string) => {
    await profiles.setAsActive(profile);
    await vi.waitFor(() => expect(app.read(activeProfileProvider).value?.id).toBe(profile), 15_000);
  };

  const questions: unknown[] = [];
  let answer: () => unknown = async () => {
    await activate(other);
    return { username: "me", password: "other" };
  };
  answerForTest(app, async (question) => {
    const given = await answer();
    questions.push(question);
    return given;
  });
  app.listen(ovpnPromptProvider, () => {});
  const asked = async () => {
    await vi.waitFor(() => expect(questions).not.toEqual([]), 15_000);
    return questions.splice(0);
  };
  const start = async () =>
    valueOrThrow(await core.start(app.read(profilePathResolverProvider).file(id), "vpn", false));
  const refused = [{ initialUsername: "me", error: "The user name or password is wrong. Try again." }];

  device.scenarios.turn("openvpn-password");
  await start();
  expect(await asked()).toMatchObject(refused);
  expect(await endpoint()).toMatchObject({ password: "old" });
  await activate(id);
  answer = () => true;
  device.scenarios.turn("openvpn-password", false);
  device.scenarios.turn("openvpn-certificate");
  await core.urlTest("select");
  const [{ fingerprint }] = (await asked()) as [{ fingerprint: string }];
  await vi.waitFor(() => expect(reconnect).toHaveBeenCalledTimes(1), 15_000);

  await core.stop();
  answer = () => ({ username: "me", password: "new" });
  device.scenarios.turn("openvpn-password");
  await start();
  expect(await asked()).toMatchObject(refused);
  await vi.waitFor(() => expect(reconnect).toHaveBeenCalledTimes(2), 15_000);
  expect(await endpoint()).toMatchObject({ password: "new", tls: { peer_fingerprint: [fingerprint] } });
  expect(await endpoint(other)).toMatchObject({ password: "old" });
});
