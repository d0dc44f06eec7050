import type { Translations } from "../../../core/localization/translations.ts";
import {
  type ServiceCheckResult,
  type ServiceCheckStep,
  ServiceStatusSchema,
} from "../../../korvanecore/generated/kcore/service_check_pb.ts";
import { enumName } from "../../../korvanecore/rpc_texts.ts";
import { serviceBrand } from "./service_brand.ts";

/** A result for whoever looks into it, with the engine's own words. */
export function serviceCheckText(t: Translations, { id, status, region, detail, steps }: ServiceCheckResult): string {
  const verdict = [`${serviceBrand(t, id).name} (${id}): ${enumName(ServiceStatusSchema, status)}`, region];
  return [[verdict.filter(Boolean).join(" "), detail].filter(Boolean).join(" · "), ...steps.flatMap(linesOf)].join(
    "\n",
  );
}

function linesOf({ url, code, durationMs, size, server, ...step }: ServiceCheckStep): string[] {
  const facts = [`GET ${url} → ${code || "no answer"}`, `${durationMs} ms`, `${size} B`, server];
  return [
    facts.filter(Boolean).join(" · "),
    ...step.redirects.map((redirect) => `  → ${redirect}`),
    ...(step.location ? [`  location: ${step.location}`] : []),
    ...(step.error ? [`  error: ${step.error}`] : []),
    ...step.found.map((evidence) => `  found: ${evidence}`),
    ...(step.excerpt ? [`  answer: ${step.excerpt}`] : []),
  ];
}
