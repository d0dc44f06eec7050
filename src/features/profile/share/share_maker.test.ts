/*
 * Makes shared texts with a core reached through a test device, and takes them in through the
 * clipboard import as a receiver would. `make` builds a text from a source and a few options;
 * `receive` imports it, looks at what was stored and deletes the profile again, so that the tests
 * can use one app. A subscription to the overlays answers password prompts in the background. The
 * last test replaces the core's encryption for a while and has to restore it.
 */
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { create } from "@bufbuild/protobuf";
import type { ReactElement } from "react";
import { firstValueFrom } from "rxjs";
import { afterAll, beforeAll, expect, test, vi } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { startForTest } from "../../../../testing/start_for_test.ts";
import { overlaysProvider } from "../../../core/router/overlays.ts";
import type { ProviderContainer } from "../../../core/state/container.ts";
import { valueOrThrow } from "../../../core/utils/result.ts";
import { ConfigEncryptResponseSchema, EncodifyStatus } from "../../../korvanecore/generated/kcore/profile_pb.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";
import { type ProfileRepository, profileRepositoryProvider } from "../data/profile_repository.ts";
import { addProfileNotifierProvider } from "../notifier/add_profile_notifier.ts";
import { createShareMaker } from "./share_maker.ts";
import type { StealthOptions } from "./stealth_options.ts";

/** The receiver's device, whose user knows the password. */
const device = createDevice();
let app: ProviderContainer;
let profiles: ProfileRepository;
const server = createServer((_, response) => response.end("vless://id@a.example:443#A")).listen(0, "127.0.0.1");

beforeAll(async () => {
  app = await startForTest(device.connect());
  await app.read(korvaneCoreServiceProvider).setup();
  profiles = await app.read(profileRepositoryProvider.future);
  // The list can be emitted again while an answered overlay is still in it; the ids keep it from
  // being answered twice.
  const answered = new Set<number>();
  app.read(overlaysProvider).all.subscribe((overlays) => {
    const top = overlays.at(-1);
    if (!top || answered.has(top.id)) return;
    answered.add(top.id);
    // Whatever comes on top gets `pw` as its answer, so texts that are meant to be opened must use
    // this secret.
    (top.content as ReactElement<{ close: (answer: string) => void }>).props.close("pw");
  });
});
afterAll(async () => {
  server.close();
  app.dispose();
  await device.close();
});

/**
 * With these options a text goes out as it is: no lock, no disguise and no question on opening.
 * The tests override single fields.
 */
const plain: StealthOptions = {
  lock: "none",
  lockPassword: "",
  method: undefined,
  lang: "fa",
  carriers: { zwc: "", stealth: "", "mini.before": "", "mini.after": "" },
  opening: "none",
  deviceId: "",
  openPassword: "",
};
const config = JSON.stringify({ outbounds: [{ type: "trojan", tag: "A", server: "a.example", password: "p" }] });
/**
 * Each call gets a maker of its own, so no remembered stage carries over from one case to the
 * next.
 */
const make = (source: string, options: Partial<StealthOptions> = {}) =>
  createShareMaker(app.read(korvaneCoreServiceProvider), source)({ ...plain, ...options });

/** What becomes of a text that somebody has sent. */
async function receive(text: string) {
  await app.read(addProfileNotifierProvider.notifier).addClipboard(text);
  // Looking at the first profile is enough, because each call deletes what it has imported.
  const [profile] = valueOrThrow(await firstValueFrom(profiles.watchAll()));
  if (!profile) return "nothing";
  const stored = valueOrThrow(await profiles.getRawConfig(profile.id));
  await profiles.deleteById(profile.id);
  if (profile.type === "remote") return "subscription";
  // With locked fields the server's address is gone while the type `trojan` can still be read; a
  // wholly locked configuration shows neither.
  return stored.includes("a.example") ? "readable" : stored.includes("trojan") ? "partly readable" : "locked";
}

test.each<[Partial<StealthOptions>, string]>([
  [{}, "readable"],
  [{ lock: "fields" }, "partly readable"],
  [{ lock: "whole", lockPassword: "x" }, "locked"],
  [{ lock: "whole", method: "zwc" }, "locked"],
  [{ opening: "password", openPassword: "pw" }, "readable"],
  [{ opening: "password", openPassword: "pw", lock: "whole", method: "letters" }, "locked"],
  [{ method: "mini", carriers: { ...plain.carriers, "mini.after": " ببین " } }, "readable"],
])("a configuration shared with %o arrives %s, by text or by QR code", async (options, outcome) => {
  const { text, qrText } = valueOrThrow((await make(config, options)).shared);
  // The QR text may be a shorter form of the other one, so both are imported and must end the same
  // way.
  expect([await receive(text), await receive(qrText ?? "")]).toEqual([outcome, outcome]);
});

test("a subscription's link arrives as one, and only whoever has the secret can read it", async () => {
  const link = `http://127.0.0.1:${(server.address() as AddressInfo).port}/s#Home`;
  // The id has spaces around it, yet the receiver's plain `pw` must open the link.
  const { text } = valueOrThrow((await make(link, { opening: "device", deviceId: " pw ", method: "letters" })).shared);
  expect(await receive(text)).toBe("subscription");
  const { status } = await app.read(korvaneCoreServiceProvider).encodifyDecode(text, ["other"]);
  expect(status).toBe(EncodifyStatus.ENCODIFY_NEED_PASSWORD);
});

test("a disguise that can't hold the text says so, and the others can still be compared", async () => {
  const { shared, lengths } = await make(config, { method: "stealth" });
  expect(shared).toEqual({ ok: false, failure: "the carrier is too short" });
  // The plain length is there, the failed disguise has no entry, and the seven are the plain text
  // and six disguises that worked.
  expect([lengths.get(undefined), lengths.has("stealth"), lengths.size]).toEqual([config.length, false, 7]);
});

test("a core that can't encrypt still lets plain texts out, and nothing that was to be encrypted", async () => {
  const core = app.read(korvaneCoreServiceProvider);
  vi.spyOn(core, "configEncrypt").mockResolvedValue(create(ConfigEncryptResponseSchema, { error: "no key" }));
  const refused = { ok: false, failure: "no key" };
  // Here encryption only serves the comparison of disguises, so its failure doesn't hold back the
  // plain text.
  expect((await make(config)).shared).toMatchObject({ ok: true, value: { text: config } });
  // Each of these needs encryption for another reason: to disguise the text, to lock its content,
  // or to ask for a password on opening.
  for (const options of [{ method: "letters" }, { lock: "whole" }, { opening: "password" }] as const) {
    expect((await make(config, options)).shared).toEqual(refused);
  }
  // One maker is kept across the failure to show that a failed stage isn't remembered: the same
  // options succeed once the core works again.
  const makeAgain = createShareMaker(core, config);
  expect((await makeAgain({ ...plain, lock: "whole" })).shared).toEqual(refused);
  vi.restoreAllMocks();
  expect((await makeAgain({ ...plain, lock: "whole" })).shared.ok).toBe(true);
});
