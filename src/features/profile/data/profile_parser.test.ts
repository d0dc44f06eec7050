/*
 * Sends bodies through a real downloader with a stubbed fetch, and checks that the temporary file
 * equals what came, whatever was decoded to find the name.
 */
import { create } from "@bufbuild/protobuf";
import { of } from "rxjs";
import { afterAll, expect, test } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { FetchUrlResponseSchema } from "../../../korvanecore/generated/kcore/fetch_pb.ts";
import { ProfileParser } from "./profile_parser.ts";
import { SubscriptionDownloader } from "./subscription_downloader.ts";

const device = createDevice();
const { files } = device.connect();
afterAll(() => device.close());

/**
 * 30,000 lines of 27 bytes make 810,000 bytes, so the parser writes four parts of up to 262,144
 * and their joins are tested too.
 */
const text = `//Profile-Title : خانه\r\n${"vless://id@a.example:443#A\n".repeat(30_000)}`;
/**
 * 0xff never occurs in UTF-8, so decoding and encoding again would change the file. Without a
 * title, the name comes from the link's path.
 */
const malformed = Uint8Array.of(...new TextEncoder().encode("http://a.example:80/#"), 0xff);

test.each([
  ["text", Buffer.from(text), "خانه"],
  ["Base64", Buffer.from(Buffer.from(text).toString("base64").replace(/.{76}/g, "$&\r\n")), "خانه"],
  ["other bytes", malformed, "s"],
])("what comes as %s is given to the core byte for byte", async (_, body, name) => {
  const fetch = async () => create(FetchUrlResponseSchema, { statusCode: 200, body });
  const downloader = new SubscriptionDownloader(fetch, of(true));
  const { tempDir } = await files.directories();
  const parser = new ProfileParser(files, downloader);
  const { profile, received } = await parser.addRemote("https://a.example/s", "a", `${tempDir}/a`, null);
  expect(profile.name).toBe(name);
  expect(received.size).toBe(body.length);
  expect(Buffer.compare(await files.read(`${tempDir}/a`), body)).toBe(0);
});
