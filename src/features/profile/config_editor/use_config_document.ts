import { useRef } from "react";
import { isJsonObject, type JsonObject } from "../../../core/json/json.ts";
import { parseJson } from "../../../core/json/parse_json.ts";
import { type Rename, writeConfig } from "./config_entries.ts";

interface Document {
  readonly text: string;
  readonly value?: JsonObject;
  readonly error?: string;
}

/** The configuration with all changes so far; its entries stay the same objects until another text is given. */
export function useConfigDocument(config: string, onChanged: (config: string, rename?: Rename) => void) {
  const latest = useRef<Document>(null);
  if (latest.current?.text !== config) latest.current = read(config);
  const { value, error } = latest.current as Document;

  /** The user may take a while over one change, and undo another one meanwhile. */
  const change = (edit: (value: JsonObject) => JsonObject, rename?: Rename) => {
    const { value } = latest.current ?? {};
    if (!value) return;
    const next = edit(value);
    latest.current = { text: writeConfig(next), value: next };
    onChanged(latest.current.text, rename);
  };
  return { value, error, change };
}

function read(text: string): Document {
  try {
    const value = parseJson(text);
    return isJsonObject(value) ? { text, value } : { text };
  } catch (error) {
    return { text, error: (error as Error).message };
  }
}
