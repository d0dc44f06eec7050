import { create } from "@bufbuild/protobuf";
import { afterAll, expect, test } from "vitest";
import { createDevice } from "../../../host/device/create_device.ts";
import { stub } from "../../../testing/stub.ts";
import { FetchUrlError, FetchUrlResponseSchema } from "../../korvanecore/generated/kcore/fetch_pb.ts";
import { korvaneCoreServiceProvider } from "../../korvanecore/korvane_core_service_provider.ts";
import { platformProvider } from "../platform/platform_provider.ts";
import { ProviderContainer } from "../state/container.ts";
import { asyncProvider } from "../state/provider.ts";
import { fetchFromGithub } from "./fetch_from_github.ts";

const device = createDevice();
afterAll(() => device.close());

test.each([
  [{ statusCode: 200 }, 200],
  [{ statusCode: 404 }, 404],
  [{ statusCode: 403 }, "GitHub unreachable: HTTP 403"],
  [{ statusCode: 502, errorDetail: "bad gateway" }, "GitHub unreachable: HTTP 502: bad gateway"],
  [{ error: FetchUrlError.DNS, errorDetail: "no such host" }, "GitHub unreachable: FETCH_URL_ERROR_DNS: no such host"],
])("the core's answer %o gives %s", async (answer, outcome) => {
  const fetchUrl = async () => create(FetchUrlResponseSchema, answer);
  const container = new ProviderContainer({
    overrides: [stub(platformProvider, () => device.connect()), stub(korvaneCoreServiceProvider, () => ({ fetchUrl }))],
  });
  const file = asyncProvider((ref) => fetchFromGithub(ref, "https://raw.example/file"));
  const response = container.read(file.future).then(({ statusCode }) => statusCode, String);
  await expect(response).resolves.toBe(outcome);
});
