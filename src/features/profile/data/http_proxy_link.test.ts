import { expect, test } from "vitest";
import { failure, success } from "../../../core/utils/result.ts";
import { ProfileDownloadFailure, ProfileInvalidConfigFailure } from "../model/profile_failure.ts";
import { ReceivedSubscription } from "../model/received_subscription.ts";
import { orAsProxy } from "./http_proxy_link.ts";

const badStatus = new ProfileDownloadFailure("badStatus", 400, "");
const noName = new ProfileDownloadFailure("dns", undefined, "");
const nothing = new ProfileInvalidConfigFailure({ received: ReceivedSubscription.text(" ") });

test.each([
  ["http://vpn.example:80", badStatus, true],
  [" https://me:p%2Fw@vpn.example:8080/#Work ", badStatus, true],
  ["http://[::1]:8080", nothing, true],
  ["http://vpn.example", badStatus, false],
  ["http://[::1]", badStatus, false],
  ["http://vpn.example:8080/sub", badStatus, false],
  ["https://vpn.example:8080/?token=1", badStatus, false],
  ["http://vpn.example:8080", noName, false],
])("%j after %s is tried as a proxy: %s", async (link, problem, isTried) => {
  const result = await orAsProxy(
    link,
    async () => failure(problem),
    async () => success("proxy"),
  );
  expect(result).toEqual(isTried ? success("proxy") : failure(problem));
});

test("the first failure is told when it is no proxy either", async () => {
  const result = await orAsProxy(
    "http://vpn.example:80",
    async () => failure(badStatus),
    async () => failure(noName),
  );
  expect(result).toEqual(failure(badStatus));
});
