/*
 * Checks how a download's outcome is named and then explained to the user. The first tests feed
 * built responses to the classifier, the later ones look at the presented failures, down to the
 * support code and the masked links.
 */
import { create } from "@bufbuild/protobuf";
import { expect, test } from "vitest";
import { english } from "../../../core/localization/translations.ts";
import { FetchUrlError, FetchUrlResponseSchema } from "../../../korvanecore/generated/kcore/fetch_pb.ts";
import { DownloadProblem } from "./download_problem.ts";
import { ProfileDownloadFailure, ProfileInvalidConfigFailure } from "./profile_failure.ts";

// A 401 asks for a sign-in only if Basic is among the challenges, even as the second one in a
// single header; a 403 stays denied although Basic is offered.
test.each([
  [204, [], null],
  [302, [], "badStatus"],
  [401, [], "denied"],
  [401, ["Bearer"], "denied"],
  [401, ["Digest realm=a, Basic realm=b"], "authRequired"],
  [401, ["Digest", "basic"], "authRequired"],
  [403, ["Basic"], "denied"],
  [410, [], "notFound"],
  [429, [], "tooManyRequests"],
  [599, [], "serverError"],
])("the status %i with %j is %s", (statusCode, challenges, problem) => {
  // The name is in lower case because ofCore compares it exactly.
  const headers = challenges.map((value) => ({ name: "www-authenticate", value }));
  expect(DownloadProblem.ofCore(create(FetchUrlResponseSchema, { statusCode, headers }))).toBe(problem);
});

test("an error of the core counts more than a status", () => {
  // Status 200 alone would give null, so a problem here proves that the error is looked at first;
  // 99 has no entry and falls back to "unknown".
  const response = (error: FetchUrlError) => create(FetchUrlResponseSchema, { statusCode: 200, error });
  expect(DownloadProblem.ofCore(response(FetchUrlError.UNREACHABLE))).toBe("noInternet");
  expect(DownloadProblem.ofCore(response(99 as FetchUrlError))).toBe("unknown");
});

// Without a status the explanation assumes 500, but the support code admits "?". An empty detail
// leaves out the details section.
test("a failed download explains itself, with what support needs at the end", () => {
  expect(new ProfileDownloadFailure("serverError", undefined, "").present(english)).toEqual({
    type: "The VPN provider’s server has a problem",
    message:
      "Your VPN provider’s server answered with an error (code 500). Your device and the app are fine.\n\n" +
      "• Try again in a few minutes\n• If it keeps happening, contact your VPN provider\n\nError code: ?",
  });
});

// Both constructors mask their text, so me:pw and token=1 are gone before anything is presented.
test("what support is told keeps the secrets of links", () => {
  const words = "get https://me:pw@a.example/s?token=1 failed";
  const masked = "get https://***@a.example/s?*** failed";
  const { message = "" } = new ProfileDownloadFailure("dns", undefined, words).present(english);
  expect(message.slice(message.indexOf("Error code"))).toBe(`Error code: DNS_NOT_FOUND\n\nDetails:\n${masked}`);
  expect(new ProfileInvalidConfigFailure({ message: words }).message).toBe(masked);
});
