import { of } from "rxjs";
import { expect, test } from "vitest";
import type { HttpEvent, HttpRequest } from "../../../core/platform/network.ts";
import { LarkfellSubscription } from "../model/larkfell_subscription.ts";
import { LarkfellApi } from "./larkfell_api.ts";

/** A portal that gives one answer to everything. */
function portalWith(status: number, body: unknown, language = "en-US") {
  const bytes = new TextEncoder().encode(typeof body === "string" ? body : JSON.stringify(body));
  const events: HttpEvent[] = [
    { kind: "head", url: "", status, headers: [] },
    { kind: "data", bytes },
    { kind: "end", trailers: [] },
  ];
  const asked: HttpRequest[] = [];
  const request = (request: HttpRequest) => {
    asked.push(request);
    return of(...events);
  };
  return { api: new LarkfellApi({ request }, async () => language), asked };
}

test.for([
  [401, { errors: [{ message: "Invalid credentials" }], errorCode: "NO" }, "Invalid credentials"],
  [400, { errors: [], errorCode: "USER_NOT_FOUND" }, "USER_NOT_FOUND"],
  [200, { token: null }, "ログインに失敗しました / 登录失败 (HTTP 200)"],
  [502, "<!doctype html>", "ログインに失敗しました / 登录失败 (HTTP 502)"],
] as const)("a login refused with %i and %j says why", async ([status, body, message]) => {
  await expect(portalWith(status, body).api.login("a@b.example", "x")).rejects.toMatchObject({ message });
});

test("plans to connect with come first, and what is no plan is left out", async () => {
  const docs = ["expired", "active", 7, "grace_period", "active"].map((status, id) =>
    typeof status === "string" ? { id, status } : status,
  );
  const { api, asked } = portalWith(200, { docs }, "de-DE");
  expect((await api.fetchSortedSubscriptions("t")).map(({ id }) => id)).toEqual(["1", "4", "3", "0"]);
  expect(asked).toMatchObject([{ url: expect.stringMatching(/locale=ja$/), headers: [["authorization", "JWT t"]] }]);
  await expect(portalWith(200, { docs: [{ trafficGB: "5" }] }).api.fetchSubscriptions("t")).rejects.toMatchObject({
    kind: "badResponse",
  });
});

test.for([
  [{ plan: { name: { en: "Pro", ja: "プロ" } } }, { planName: "プロ", id: "null", status: "unknown" }],
  [
    { plan: 5, aggSubId: "../a b?c#d", subUrls: { v2ray: "" } },
    { planName: "Larkfell", v2ray: "https://larkfell.example/api/sub/..%2Fa%20b%3Fc%23d" },
  ],
  [
    { subUrls: { v2ray: "https://s.example/1" }, endDate: "2025-07-01T00:00+09:00" },
    { v2ray: "https://s.example/1", endDate: new Date("2025-06-30T15:00Z") },
  ],
  [{ endDate: "soon" }, { endDate: null }],
])("%j is read as %o", ([json, expected]) => {
  expect(LarkfellSubscription.fromJson(json as never)).toMatchObject(expected as object);
});
