/*
 * Runs a simulated tunnel whose OpenVPN server refuses the password or presents an untrusted
 * certificate, and checks which dialogs appear and which profile is changed. Scenarios switch the
 * server's demands on and off, `its.answer` plays the user, and `its.dialogs` collects the
 * questions in order. The steps build on each other: later checks count on the dialogs and the
 * saved values of earlier ones.
 */
import { afterAll, expect, test } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { ConnectionForTest } from "../../../../testing/connection_for_test.ts";
import { valueOrThrow } from "../../../core/utils/result.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";
import { reconnectProvider } from "../../connection/notifier/reconnect.ts";
import { activeProfileProvider } from "../data/active_profile.ts";
import { profileRepositoryProvider } from "../data/profile_repository.ts";
import { ovpnPromptProvider } from "./ovpn_prompt.ts";

const device = createDevice();
device.scenarios.speed = 200;
const its = new ConnectionForTest(device.connect());
await its.load();
afterAll(async () => {
  its.app.dispose();
  await device.close();
});

test("what an OpenVPN server of a running tunnel wants is asked for once, and kept in the profile", async () => {
  const profiles = await its.app.read(profileRepositoryProvider.future);
  const add = async (host: string) => {
    // Both profiles start with the same user and password, so a changed value shows which of them
    // was edited.
    const lines = ["client", `remote ${host} 1194`, "<ca>", "x", "</ca>", "<auth-user-pass>", "me", "old"];
    return valueOrThrow(await profiles.addLocal([...lines, "</auth-user-pass>"].join("\n")));
  };
  const work = await add("work.example");
  const home = await add("home.example");
  const endpoint = async (of: string) => JSON.parse(valueOrThrow(await profiles.getRawConfig(of))).endpoints[0];
  const activate = async (profile: string) => {
    await profiles.setAsActive(profile);
    await expect.poll(() => its.app.read(activeProfileProvider).value?.id).toBe(profile);
  };
  its.app.listen(ovpnPromptProvider, () => {});
  const wrong = { initialUsername: "me", error: "The user name or password is wrong. Try again." };
  const saved = () => profiles.getRawConfig(home);

  // The user turns to another profile before they answer, and doesn't know its password.
  await activate(home);
  // The first answer comes after the switch to the other profile and must be dropped. The
  // replacement set here makes the second dialog, for "work", end without an answer.
  its.answer = async () => {
    its.answer = () => undefined;
    await activate(work);
    return { username: "me", password: "home's" };
  };
  device.scenarios.turn("openvpn-password");
  await its.tap();
  await expect.poll(() => its.dialogs).toMatchObject([wrong, wrong]);
  for (const of of [home, work]) expect(await endpoint(of)).toMatchObject({ password: "old" });

  // Withdraws the server's demand as the user answers, so the reconnect that follows succeeds and
  // the question isn't raised again.
  const satisfy = (server: "openvpn-password" | "openvpn-certificate", answer: unknown) => () => {
    device.scenarios.turn(server, false);
    return answer;
  };
  device.scenarios.turn("openvpn-password", false);
  its.answer = satisfy("openvpn-certificate", true);
  device.scenarios.turn("openvpn-certificate");
  const before = await saved();
  await activate(home);
  await expect.poll(saved).not.toEqual(before);
  const [{ fingerprint }] = its.dialogs.slice(2) as [{ fingerprint: string }];

  await its.tap();
  its.answer = satisfy("openvpn-password", { username: "me", password: "new" });
  device.scenarios.turn("openvpn-password");
  await its.tap();
  // The new password is added to the configuration that already holds the trusted fingerprint;
  // neither edit undoes the other.
  await expect.poll(() => endpoint(home)).toMatchObject({ password: "new", tls: { peer_fingerprint: [fingerprint] } });
  expect(await endpoint(work)).toMatchObject({ password: "old" });
  await its.app.read(reconnectProvider)();
  // Exactly two dialogs since the first pair, so reconnecting asks nothing again.
  expect(its.dialogs.slice(2)).toMatchObject([{ fingerprint }, wrong]);

  // The server that the tunnel still runs belongs to another profile by now.
  its.hold("HotReload");
  await activate(work);
  device.scenarios.turn("openvpn-password");
  await its.app.read(korvaneCoreServiceProvider).urlTest("select");
  await new Promise((resolve) => setTimeout(resolve, 100));
  // Still the four from before: the failure belongs to "home", and an answer would have been saved
  // in "work".
  expect(its.dialogs).toHaveLength(4);
  // Once the reload goes through, running and active profile agree and the fifth dialog asks for
  // "work".
  its.hold("");
  await expect.poll(() => endpoint(work)).toMatchObject({ password: "new" });
  expect(its.dialogs[4]).toMatchObject({ message: expect.stringContaining("work.example") });
});
