import { mkdirSync, readFileSync } from "node:fs";
import { basename, dirname, join } from "node:path";
import { replaceFile } from "../../device/replace_file.ts";
import { isObject, parseObject } from "../content/configuration.ts";
import type { Selection } from "./outbounds.ts";

/** What was selected in the groups of each profile, over all runs. Profiles are told apart by the names of their files. */
export class SelectionMemory {
  readonly #file: string;
  readonly #byProfile: Record<string, unknown>;

  constructor(workingDir: string) {
    this.#file = join(workingDir, "data", "selections.json");
    this.#byProfile = parseObject(textOf(this.#file)) ?? {};
  }

  recall(path: string): Selection {
    const selection = this.#byProfile[basename(path)];
    return isObject(selection) ? (selection as Selection) : {};
  }

  /** Until the end of the run this holds even where it throws, because nothing can be written. */
  remember(path: string, selection: Selection) {
    this.#byProfile[basename(path)] = { ...this.recall(path), ...selection };
    mkdirSync(dirname(this.#file), { recursive: true });
    replaceFile(this.#file, JSON.stringify(this.#byProfile));
  }
}

function textOf(file: string) {
  try {
    return readFileSync(file, "utf8");
  } catch {
    return ""; // nothing was selected yet
  }
}
