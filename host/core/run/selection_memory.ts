import { mkdirSync, readFileSync } from "node:fs";
import { basename, dirname, join } from "node:path";
import { replaceFile } from "../../device/replace_file.ts";
import { isObject, parseObject } from "../content/configuration.ts";
import { autoGroups, type Selection } from "./outbounds.ts";

/** What was selected in the groups of each profile, over all runs. Profiles are told apart by the names of their files. */
export class SelectionMemory {
  readonly #file: string;
  readonly #memory: { goal?: unknown; profiles: Record<string, Selection> };

  constructor(workingDir: string) {
    this.#file = join(workingDir, "data", "selections.json");
    const { goal, profiles } = parseObject(textOf(this.#file)) ?? {};
    this.#memory = { goal, profiles: isObject(profiles) ? (profiles as Record<string, Selection>) : {} };
  }

  recall(path: string): Selection {
    return this.#memory.profiles[basename(path)] ?? {};
  }

  /** Until the end of the run this holds even where it throws, because nothing can be written. */
  remember(path: string, selection: Selection) {
    this.#memory.profiles[basename(path)] = { ...this.recall(path), ...selection };
    this.#write();
  }

  /** A new goal picks the proxies of every profile, but for those in which a server is selected. */
  follow(goal: string) {
    if (goal === this.#memory.goal) return;
    this.#memory.goal = goal;
    const { profiles } = this.#memory;
    for (const [name, { select = "", ...others }] of Object.entries(profiles)) {
      if (autoGroups.some((group) => group === select)) profiles[name] = others;
    }
    this.#write();
  }

  #write() {
    mkdirSync(dirname(this.#file), { recursive: true });
    replaceFile(this.#file, JSON.stringify(this.#memory));
  }
}

function textOf(file: string) {
  try {
    return readFileSync(file, "utf8");
  } catch {
    return ""; // nothing was selected yet
  }
}
