import type { JsonObject } from "@bufbuild/protobuf";
import { isPlainObject, mergePlainJson } from "../../../core/utils/plain_json.ts";

/** The options with what the profile asks for; throws for an override that is no JSON object. */
export function applyProfileOverride(options: JsonObject, override: string | null): JsonObject {
  if (!override?.includes("{")) return options;
  const changes = JSON.parse(override);
  if (!isPlainObject(changes)) throw new Error("the profile's override is not an object");
  return mergePlainJson(options, changes);
}
