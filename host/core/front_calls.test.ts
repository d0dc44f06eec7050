/*
 * Tests the front core through its calls, against two fixtures that are created once, set up
 * before the first test and closed after the last. Files in the working directory and changed
 * settings therefore carry over from one test to the next. The tests hand over texts, links or
 * files, then look at the answers and, where the core writes something, at the file on disk.
 * `foreign` has another app key, so it plays the host that can't open what `cores` has locked.
 */
import { generateKeyPairSync, privateDecrypt } from "node:crypto";
import { mkdirSync, readFileSync, writeFileSync } from "node:fs";
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { join } from "node:path";
import { Code } from "@connectrpc/connect";
import { strFromU8, unzipSync } from "fflate";
import { afterAll, beforeAll, describe, expect, test } from "vitest";
import { ResponseCode } from "../../src/korvanecore/generated/kcommon/common_pb.ts";
import { EncodifyStatus } from "../../src/korvanecore/generated/kcore/profile_pb.ts";
import { createCores } from "../../testing/core_fixture.ts";

/**
 * Assigned only in beforeAll, which runs after the describe bodies. Reading it there directly
 * would find undefined, so the paths below are functions, called from within the tests.
 */
let cores: Awaited<ReturnType<typeof createCores>>;
let foreign: typeof cores;
/**
 * The test keeps the private half to open the encrypted bundle itself. An RSA block is as long as
 * its modulus: 2048 bits make the 256 bytes that the last test cuts off.
 */
const diagnostics = generateKeyPairSync("rsa", { modulusLength: 2048 });

beforeAll(async () => {
  const diagnosticsKey = diagnostics.publicKey.export({ type: "spki", format: "pem" }).toString();
  [cores, foreign] = await Promise.all([createCores({ diagnosticsKey }), createCores({ appKey: "another app" })]);
  await Promise.all([cores.setUp(), foreign.setUp()]);
});
afterAll(() => Promise.all([cores.close(), foreign.close()]));

const bytes = (text: string) => new TextEncoder().encode(text);
const text = (content: Uint8Array) => new TextDecoder().decode(content);
const inWorkingDir = (name: string) => join(cores.directories.workingDir, name);

describe("a profile's configuration", () => {
  const configPath = () => inWorkingDir("profile.json");
  const tempPath = () => inWorkingDir("given");
  const stored = () => readFileSync(configPath(), "utf8");
  const give = (content: string, password = "") => {
    writeFileSync(tempPath(), content);
    return cores.front.parse({ tempPath: tempPath(), configPath: configPath(), password });
  };
  // Both paths name the stored file, so it is read and, with the right password, rewritten in
  // place.
  const unlock = (password: string) =>
    cores.front.parse({ tempPath: configPath(), configPath: configPath(), password });

  test("stays as it was when a web page comes instead of it", async () => {
    await give("trojan://word@vpn.example#Home");
    // A valid configuration has to be stored first, so that the comparison below has something
    // that could be lost.
    const before = stored();
    expect(await give("<html>Sign in</html>")).toMatchObject({
      code: ResponseCode.FAILED,
      message: "the content is a web page",
    });
    expect(stored()).toBe(before);
    // Refused content is an ordinary answer with a code, but a path outside the core's directories
    // makes the call itself fail, so this one is awaited as a rejection.
    const outside = cores.front.parse({ tempPath: tempPath(), configPath: "/etc/profile.json" });
    await expect(outside).rejects.toMatchObject({ code: Code.InvalidArgument });
  });

  test("is completed for the engine, whose groups never choose a plain direct outbound", async () => {
    // Its type is direct too, but the fragment option makes it more than a plain one: the selector
    // may offer "Trick", while "out" stays in the list of outbounds without being offered.
    const trick = { type: "direct", tag: "Trick", tls_fragment: { enabled: true } };
    const given = [{ type: "direct", tag: "out" }, { type: "vless", tag: "A" }, trick];
    await give(JSON.stringify({ outbounds: given, endpoints: [{ type: "warp", tag: "W" }] }));
    const { content } = await cores.front.parse({ configPath: configPath() });
    const { outbounds, endpoints } = JSON.parse(content);
    // The selector names the groups first, then the given outbounds in their order, then the
    // endpoint "W". An array must match in full here, so an "out" among them would fail the test.
    expect(outbounds[0]).toMatchObject({ type: "selector", outbounds: ["lowest", "balance", "A", "Trick", "W"] });
    expect(outbounds.map(({ tag }: { tag: string }) => tag)).toEqual([
      "select",
      "lowest",
      "balance",
      "out",
      "A",
      "Trick",
      "direct",
      "bypass",
      "direct-fragment",
      "block",
    ]);
    expect(endpoints).toEqual([{ type: "warp", tag: "W" }]);
  });

  test.each(["full", "fields"])("that is locked (%s) becomes readable by its password alone", async (mode) => {
    const plain = { outbounds: [{ type: "vless", tag: "A", server: "vpn.example", server_port: 443 }] };
    const lock = (password: string) =>
      cores.front.configEncrypt({ content: bytes(JSON.stringify(plain)), mode, password });
    const { content: locked } = await lock("word");
    expect(locked).not.toMatch(/vpn\.example|443/);
    // Only the "full" mode yields a single line, which may follow comments; "fields" yields JSON
    // whose secret values are replaced by objects with `_enc`.
    await give(mode === "full" ? `# from a friend\n${locked}` : locked);
    // In both modes the key is derived from the app key alone, without the password. A wrong
    // password must therefore be noticed although the text can be decrypted, and the file must
    // stay locked.
    expect(await unlock("wrong")).toMatchObject({ code: ResponseCode.AUTH_NEED });
    expect(stored()).toContain(locked);
    expect(await unlock("word")).toMatchObject({ code: ResponseCode.OK });
    // Each locked value was turned into JSON before its encryption, so the port comes back as the
    // number 443 and not as a text.
    expect(JSON.parse(stored())).toEqual(plain);

    await give((await lock("")).content);
    expect(await unlock("word")).toMatchObject({ code: ResponseCode.FAILED });
  });
});

describe("a shared text", () => {
  // Letters outside ASCII show whether a disguise keeps UTF-8 intact.
  const link = "https://provider.example/دوست?token=1";
  const methods = ["letters", "mini", "compact", "sentence", "zwc", "compressed"];

  test.each(["en", "fa", "ru", "zh"])("comes out of every disguise as it went in (%s)", async (lang) => {
    for (const method of [...methods, "stealth"]) {
      const short = method === "stealth" ? "سلام" : link;
      const { content } = await cores.front.encodifyEncode({ content: bytes(short), method, lang });
      // The space and the line break imitate a pasted text; decoding has to ignore them.
      const decoded = await cores.front.encodifyDecode({ content: bytes(` ${content}\n`) });
      // The method is part of the compared list only so that a failure in the loop tells which one
      // it was.
      expect([method, text(decoded.content), decoded.locked]).toEqual([method, short, false]);
    }
  });

  test("that is locked and disguised opens by its password alone", async () => {
    const { content: opened } = await cores.front.configEncrypt({ content: bytes(link), mode: "open", password: "w" });
    const carrier = "see{}you";
    // A locked text is recognised without its prefix as well, so the disguise can carry the bare
    // Base64url and decoding still finds that it is locked.
    const payload = bytes(opened.replace("kenc://", ""));
    const { content } = await cores.front.encodifyEncode({ content: payload, method: "mini", lang: "en", carrier });
    const decode = (...secrets: string[]) => cores.front.encodifyDecode({ content: bytes(content), secrets });
    expect(await decode("no")).toMatchObject({ status: EncodifyStatus.ENCODIFY_NEED_PASSWORD });
    // A wrong secret ahead of the right one must not end the attempt.
    const decoded = await decode("no", "w");
    expect(decoded).toMatchObject({ status: EncodifyStatus.ENCODIFY_DECODED, locked: true });
    expect(text(decoded.content)).toBe(link);
  });

  test("that is ordinary is left alone", async () => {
    // Some of these come close to a disguise or a lock. The 99 letters, for one, are valid
    // Base64url and give 74 bytes, more than the 47 that a locked text must exceed, but they don't
    // begin with "KE".
    for (const ordinary of ["", "see you at eight", "Увидимся в восемь", link, "{}", "gz://x", "a".repeat(99)]) {
      const { status } = await cores.front.encodifyDecode({ content: bytes(ordinary) });
      expect([ordinary, status]).toEqual([ordinary, EncodifyStatus.ENCODIFY_PLAIN]);
    }
  });

  test("is inspected by who has the app's key", async () => {
    const { content: locked } = await cores.front.configEncrypt({ content: bytes(link), mode: "full", password: "w" });
    // No password is passed on: a "full" text opens by the app key alone, which is why `cores` can
    // tell that it holds a link and `foreign` can't.
    const inspect = (content: string, by = cores) => by.front.configInspect({ content: bytes(content) });
    expect(await inspect(locked)).toMatchObject({ protection: "full", hasPassword: true, canOpen: true, isLink: true });
    expect(await inspect(locked, foreign)).toMatchObject({ canOpen: false, error: expect.stringContaining("another") });
    // Without the prefix 23 characters are left, or 17 bytes, too few for salt, nonce and tag.
    // `canOpen` is still true, so the error has to be read along with it.
    expect(await inspect(locked.slice(0, 30))).toMatchObject({ canOpen: true, error: "the text is damaged" });
    expect(await inspect("")).toMatchObject({
      protection: "none",
      error: "",
      publicKey: expect.stringContaining("KEY"),
    });
  });
});

test("an encrypted link is downloaded, and raw files through the given proxy", async () => {
  // The server answers with the path it was asked for, so the body tells which address was really
  // requested. Port 0 lets the system pick a free one.
  const server = createServer((request, response) => response.end(request.url)).listen(0, "127.0.0.1");
  await new Promise((resolve) => server.once("listening", resolve));
  const origin = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  const { content: url } = await cores.front.configEncrypt({ content: bytes(`${origin}/sub`), mode: "full" });
  expect(text((await cores.front.fetchUrl({ url })).body)).toBe("/sub");
  const raw = "https://raw.githubusercontent.com/list";
  // The whole raw link becomes the path behind the proxy's address, with one slash put between
  // them; the code host itself is not contacted.
  expect(text((await cores.front.fetchUrl({ url: raw, githubProxy: `${origin}/via` })).body)).toBe(`/via/${raw}`);
  server.close();
});

test("crashes are listed by the time in their names", async () => {
  mkdirSync(inWorkingDir("crash_reports/2025-01-02T03-04-05"), { recursive: true });
  // A name without a time is still listed, with a blank `crashedAt`. The folder "oom_reports" is
  // not made here and must count as empty.
  mkdirSync(inWorkingDir("unclean_exits/odd"), { recursive: true });
  expect((await cores.front.listCrashReports({})).reports).toMatchObject([
    { name: "2025-01-02T03-04-05", crashedAt: "2025-01-02T03:04:05Z", source: "crash_reports", isCrash: true },
    { name: "odd", crashedAt: "", source: "unclean_exits", isCrash: true },
  ]);
});

test("diagnostics hold no secrets, and are for the maker's eyes unless asked otherwise", async () => {
  await cores.front.changeKorvaneSettings({ settingsJson: '{"lan-sharing-password":"word","mtu":9000}' });
  // Things to hide stand beside lookalikes that must stay: the time is no IPv6 address, "box.log"
  // ends as a file does, and "Status.connected()" is a call. In "2001:db8::7:" the last colon is
  // matched with the address and vanishes with it.
  const log =
    "03:04:05 box.log: Status.connected() https://a.example/word trojan://word@vpn.example:443 at 192.0.2.7 and 2001:db8::7: refused, uuid=word psk=word me@a.example";
  // The "../" must not survive in the archive, or unpacking could write outside the chosen folder.
  const bundle = { extraFiles: { "../app.log": bytes(log) }, genericFiles: { "crash.zip": new Uint8Array([80, 0]) } };
  const plain = await cores.front.exportDiagnostics({ ...bundle, inline: true, unencrypted: true });
  const files = unzipSync(plain.content);
  expect(Object.keys(files).sort()).toEqual(["app.log", "core/box.log", "core/settings.json", "more/crash.zip"]);
  expect(strFromU8(files["app.log"] ?? new Uint8Array())).toBe(
    "03:04:05 box.log: Status.connected() https://hidden/hidden trojan://hidden@hidden:443 at hidden and hidden refused, uuid=hidden psk=hidden hidden@hidden",
  );
  // A hidden value keeps its quotes, so the file still parses as JSON.
  expect(JSON.parse(strFromU8(files["core/settings.json"] ?? new Uint8Array()))).toEqual({
    "lan-sharing-password": "hidden",
    mtu: 9000,
  });

  const { path, encrypted } = await cores.front.exportDiagnostics(bundle);
  expect(encrypted).toBe(true);
  expect(path.startsWith(cores.directories.tempDir)).toBe(true);
  // The file begins with an RSA block that holds 32 bytes; decrypting it shows that the configured
  // public key was used.
  expect(privateDecrypt(diagnostics.privateKey, readFileSync(path).subarray(0, 256))).toHaveLength(32);
});
