/*
 * Writes the user's choices in both modes as JSON and reads them back with checks. Reading goes
 * from the whole object to the modes and then to their lists, and throws at the first part of a
 * wrong kind, so a caller gets a complete backup or none.
 */
import type { JsonValue } from "@bufbuild/protobuf";
import type { AppProxyMode } from "../../../core/model/app_proxy_mode.ts";
import { isPlainObject } from "../../../core/utils/plain_json.ts";

/** What the user chose in one mode; the automatic selection comes back by itself. */
interface PerAppProxyBackupMode {
  readonly selected: readonly string[];
  readonly deselected: readonly string[];
}

export type PerAppProxyBackup = Readonly<Record<AppProxyMode, PerAppProxyBackupMode>>;

export const writeBackup = ({ include, exclude }: PerAppProxyBackup): string =>
  JSON.stringify({ include, exclude }, null, 2);

/** What is missing reads as empty; fails for what is no backup. */
export function readBackup(text: string): PerAppProxyBackup {
  const { include, exclude } = objectOf(JSON.parse(text));
  // One mode is enough, and the other then reads as two empty lists.
  // `{"region":"ir","include":null}` has neither and fails here.
  if (!include && !exclude) throw new Error("the backup has neither mode");
  return { include: readMode(include), exclude: readMode(exclude) };
}

function readMode(json: JsonValue | undefined): PerAppProxyBackupMode {
  const { selected, deselected } = objectOf(json ?? {});
  return { selected: readList(selected), deselected: readList(deselected) };
}

function readList(json: JsonValue | undefined): readonly string[] {
  const list = json ?? [];
  // One item that isn't a string, as in `[1]`, refuses the whole backup rather than being skipped.
  if (Array.isArray(list) && list.every((item) => typeof item === "string")) return list;
  throw new Error("the backup lacks a list of apps");
}

function objectOf(json: JsonValue | undefined) {
  if (isPlainObject(json)) return json;
  throw new Error("the backup lacks an object");
}
