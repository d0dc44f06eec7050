import type { JsonObject } from "@bufbuild/protobuf";
import { isJsonObject, mergeJson } from "../../../core/utils/plain_json.ts";

/** The options with what the profile asks for; throws for an override that is no JSON object. */
export function applyProfileOverride(options: JsonObject, override: string | null): JsonObject {
  if (!override?.includes("{")) return options;
  const changes = JSON.parse(override);
  if (!isJsonObject(changes)) throw new Error("the profile's override is not an object");
  return mergeJson(options, changes);
}
