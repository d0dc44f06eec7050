import { appendFileSync, mkdirSync } from "node:fs";
import { dirname } from "node:path";
import { filter, Subject } from "rxjs";
import type { CoreLogLine } from "./core_context.ts";

const levels: readonly string[] = ["trace", "debug", "info", "warn", "error", "fatal", "panic"];

/** The log of both cores: every line goes to the file, the app follows those at its level. */
export class CoreLog {
  readonly file: string;
  readonly #lines = new Subject<CoreLogLine>();

  constructor(file: string) {
    this.file = file;
  }

  readonly write = (line: CoreLogLine) => {
    try {
      mkdirSync(dirname(this.file), { recursive: true });
      appendFileSync(this.file, `${new Date().toISOString()} ${line.level} [${line.type}] ${line.message}\n`);
    } catch {
      // A full disk must not take the core down; the app still gets the line.
    }
    this.#lines.next(line);
  };

  /** New lines at or above the level that the options ask for at that moment. */
  watch(options: () => Record<string, unknown>) {
    return this.#lines.pipe(filter((line) => levels.indexOf(line.level) >= levels.indexOf(levelOf(options()))));
  }
}

function levelOf(options: Record<string, unknown>) {
  const until = Date.parse(String(options["log-level-until"]));
  const level = until <= Date.now() ? options["log-level-after"] : options["log-level"];
  return levels.includes(String(level)) ? String(level) : "warn";
}
