import type { ReactElement } from "react";
import { afterAll, expect, test, vi } from "vitest";
import type { ScenarioName } from "../../../../host/core/scenarios.ts";
import { createDevice } from "../../../../host/device/create_device.ts";
import { overlaysProvider } from "../../../core/router/overlays.ts";
import { startForTest } from "../../../core/start_up/start_for_test.ts";
import { valueOrThrow } from "../../../core/utils/result.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";
import { reconnectProvider } from "../../connection/notifier/reconnect.ts";
import { profilePathResolverProvider } from "../data/profile_path_resolver.ts";
import { profileRepositoryProvider } from "../data/profile_repository.ts";
import { ovpnPromptProvider } from "./ovpn_prompt.ts";

const device = createDevice();
device.scenarios.speed = 200;
const reconnect = vi.fn(async () => {});
const app = await startForTest(device.connect(), [reconnectProvider.overrideWith(() => ({ build: () => reconnect }))]);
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
  const id = valueOrThrow(await profiles.addLocal(content));
  const endpoint = async () => JSON.parse(valueOrThrow(await profiles.getRawConfig(id))).endpoints[0];

  const questions: unknown[] = [];
  let answer: unknown;
  const seen = new Set<number>();
  app.read(overlaysProvider).all.subscribe((overlays) => {
    const top = overlays.at(-1);
    if (!top || seen.has(top.id)) return;
    seen.add(top.id);
    const { close, ...question } = (top.content as ReactElement<{ close: (answer: unknown) => void }>).props;
    questions.push(question);
    close(answer);
  });
  app.listen(ovpnPromptProvider, () => {});
  /** What is asked in one run of the tunnel with a fault. */
  const run = async (scenario: ScenarioName) => {
    device.scenarios.turn(scenario);
    valueOrThrow(await core.start(app.read(profilePathResolverProvider).file(id), "vpn", false));
    await vi.waitFor(() => expect(questions).not.toEqual([]), 5000);
    await vi.waitFor(() => expect(reconnect).toHaveBeenCalledTimes(answer ? 1 : 0), 5000);
    reconnect.mockClear();
    await core.stop();
    device.scenarios.turn(scenario, false);
    return questions.splice(0);
  };
  const refused = [{ initialUsername: "me", error: "The user name or password is wrong. Try again." }];
  expect(await run("openvpn-password")).toMatchObject(refused);
  expect(await endpoint()).toMatchObject({ password: "old" });
  answer = { username: "me", password: "new" };
  expect(await run("openvpn-password")).toMatchObject(refused);
  answer = true;
  const [{ fingerprint }] = (await run("openvpn-certificate")) as [{ fingerprint: string }];
  expect(await endpoint()).toMatchObject({ password: "new", tls: { peer_fingerprint: [fingerprint] } });
});
