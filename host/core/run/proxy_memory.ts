/*
 * Keeps a few findings about each proxy in one JSON file, so that a later run can start from them.
 * Writing reads the file back first and merges by tag, so proxies missing from the given list keep
 * their entries.
 */
import { mkdirSync, readFileSync } from "node:fs";
import { dirname, join } from "node:path";
import { create, fromJsonString, toJsonString } from "@bufbuild/protobuf";
import {
  OutboundGroupSchema,
  type OutboundInfo,
  OutboundInfoSchema,
} from "../../../src/korvanecore/generated/kcore/outbounds_pb.ts";
import { replaceFile } from "../../device/replace_file.ts";

const fileIn = (workingDir: string) => join(workingDir, "data", "proxies.json");

/** What earlier runs found out about proxies, by their tags. */
export function recallProxies(workingDir: string): Map<string, OutboundInfo> {
  try {
    const { items } = fromJsonString(OutboundGroupSchema, readFileSync(fileIn(workingDir), "utf8"));
    return new Map(items.map((info) => [info.tag, info]));
  } catch {
    return new Map(); // the first run, or a damaged file
  }
}

export function rememberProxies(workingDir: string, infos: readonly OutboundInfo[]) {
  const known = recallProxies(workingDir);
  for (const { tag, sortDelay, uploadSpeed, downloadSpeed, lastUse, ipinfo } of infos) {
    // A known tag gets a whole new entry: a speed stored earlier is lost when this info carries
    // none.
    known.set(tag, create(OutboundInfoSchema, { tag, sortDelay, uploadSpeed, downloadSpeed, lastUse, ipinfo }));
  }
  const group = create(OutboundGroupSchema, { items: [...known.values()] });
  // On the first write the data folder may not exist yet.
  mkdirSync(dirname(fileIn(workingDir)), { recursive: true });
  replaceFile(fileIn(workingDir), toJsonString(OutboundGroupSchema, group));
}
