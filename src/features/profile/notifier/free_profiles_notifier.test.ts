/*
 * Checks the filter by region and the handling of failed downloads with a stubbed `fetchUrl`.
 * `publish` sets what the next download brings, and `offered` reads the filtered list as a line of
 * links. The steps share one app, so the region chosen in the second stays in force for the rest.
 */
import { create } from "@bufbuild/protobuf";
import { afterAll, expect, test, vi } from "vitest";
import { createDevice } from "../../../../host/device/create_device.ts";
import { startForTest } from "../../../../testing/start_for_test.ts";
import { FetchUrlResponseSchema } from "../../../korvanecore/generated/kcore/fetch_pb.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import { freeProfilesFilteredByRegionProvider } from "./free_profiles_notifier.ts";

const device = createDevice();
afterAll(() => device.close());

const entry = (sublink: string, region: string[]) => ({
  region,
  title: { en: "A", fa: "آ" },
  sublink,
  tags: { en: [], fa: [] },
  consent: { en: "", fa: "" },
});

test("free profiles are offered where they are meant to be used", async () => {
  const app = await startForTest(device.connect());
  const fetchUrl = vi.spyOn(app.read(korvaneCoreServiceProvider), "fetchUrl");
  const publish = async (statusCode: number, list: unknown) => {
    // The pause lets the unused providers be disposed, so the next read downloads again instead of
    // giving the old list.
    await new Promise((resolve) => setTimeout(resolve)); // nobody looks at the last list any more
    const body = new TextEncoder().encode(JSON.stringify(list));
    fetchUrl.mockResolvedValue(create(FetchUrlResponseSchema, { statusCode, body }));
  };
  const offered = async () =>
    (await app.read(freeProfilesFilteredByRegionProvider.future)).map(({ sublink }) => sublink).join(" ");

  // An empty region list means everywhere, so only "all" passes until a region that is listed is
  // chosen.
  await publish(200, { profiles: [entry("iran", ["ir"]), entry("all", []), entry("china", ["cn"])] });
  expect(await offered()).toBe("all");
  await app.read(ConfigOptions.region.notifier).update("ir");
  expect(await offered()).toBe("iran all");
  // A plain HTTP error gives an empty list, whereas the 451 further down makes the read fail.
  await publish(404, {});
  expect(await offered()).toBe("");
  // The title has to be an object with its languages; one malformed entry fails the whole list.
  await publish(200, { profiles: [{ ...entry("broken", []), title: "A" }] });
  await expect(offered()).rejects.toThrow("lack an object");
  await publish(451, {});
  await expect(offered()).rejects.toThrow("GitHub unreachable");
  app.dispose();
});
