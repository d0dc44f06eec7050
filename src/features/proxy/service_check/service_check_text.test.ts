import { create } from "@bufbuild/protobuf";
import { expect, test } from "vitest";
import { english } from "../../../core/localization/translations.ts";
import { ServiceCheckResultSchema, ServiceStatus } from "../../../korvanecore/generated/kcore/service_check_pb.ts";
import { serviceCheckText } from "./service_check_text.ts";

test("the text for reports holds all that was found, in the engine's words", () => {
  const url = "https://play.example/";
  const result = create(ServiceCheckResultSchema, {
    id: "Chatgpt",
    status: ServiceStatus.PARTIAL,
    region: "DE",
    detail: "originals only",
    steps: [
      { url, code: 302, durationMs: 90n, server: "s", redirects: ["https://a.example/"], location: "/de" },
      { url, durationMs: 3000n, error: "timeout", found: ["a", "b"], excerpt: "<html>" },
    ],
  });
  expect(serviceCheckText(english, result)).toBe(`Chatgpt (Chatgpt): SERVICE_STATUS_PARTIAL DE · originals only
GET https://play.example/ → 302 · 90 ms · 0 B · s
  → https://a.example/
  location: /de
GET https://play.example/ → no answer · 3000 ms · 0 B
  error: timeout
  found: a
  found: b
  answer: <html>`);
});
