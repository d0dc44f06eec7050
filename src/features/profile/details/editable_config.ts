import { isJsonList, isJsonObject, type Json, type JsonObject } from "../../../core/json/json.ts";
import { parseJsonObject } from "../../../core/json/parse_json.ts";
import { writeJson } from "../../../core/json/write_json.ts";
import { itemsIn } from "../config_editor/config_entries.ts";

/** What the user may edit of a configuration. */
export interface EditableConfig {
  /** Whether the text is JSON with the proxies alone; else it is the whole configuration, whatever that is. */
  readonly isJson: boolean;
  readonly text: string;
}

/** Groups and ways around the proxies: the engine makes its own. */
const hiddenTypes: readonly unknown[] = ["selector", "urltest", "dns", "block"];
export const hiddenTags: readonly unknown[] = ["direct", "bypass", "direct-fragment"];

export function editableConfig(text: string): EditableConfig {
  const config = parseJsonObject(text);
  const endpoints = config?.get("endpoints") ?? [];
  if (!config || !isJsonList(endpoints)) return { isJson: false, text };
  const outbounds = itemsIn(config, "outbounds").filter(isProxy);
  const shown = new Map<string, Json>([
    ["outbounds", outbounds],
    ["endpoints", endpoints],
  ]);
  return { isJson: true, text: writeJson(shown) };
}

/** Whether an outbound is shown. */
export const isProxy = (entry: Json) =>
  isJsonObject(entry) && hasProxyType(entry) && !hiddenTags.includes(entry.get("tag"));

export const hasProxyType = (entry: JsonObject) => entry.has("type") && !hiddenTypes.includes(entry.get("type"));
