import { firstValueFrom, ReplaySubject } from "rxjs";
import { infraLogger } from "../logger/logger.ts";
import { maskLink } from "../logger/mask_link.ts";
import { stackTraceOf } from "../model/failure.ts";
import type { Files } from "../platform/files.ts";
import { TaskQueue } from "../utils/async/task_queue.ts";
import { textOf } from "../utils/format/text_form.ts";

const writtenPerRun = 20;
const keptRecords = 10;

const logger = infraLogger("AppCrashStore");

/** Keeps uncaught errors as small text files, for a problem report that may be sent much later. */
export class AppCrashStore {
  readonly #queue = new TaskQueue();
  readonly #opened = new ReplaySubject<{ readonly files: Files; readonly folder: string }>(1);
  #written = 0;
  #latest = { content: "", time: 0 };

  /** What was recorded before is written now. */
  async open(files: Files, workingDir: string): Promise<void> {
    const folder = `${workingDir}/app_crashes`;
    await files.makeDirectory(folder);
    this.#opened.next({ files, folder });
  }

  /** Never fails, and never leads to another record. */
  record(error: unknown): void {
    const content = `${maskLink(textOf(error))}\n\n${stackTraceOf(error) ?? ""}`;
    if (this.#written === writtenPerRun || content === this.#latest.content) return;
    this.#written++;
    this.#latest = { content, time: Math.max(Date.now(), this.#latest.time + 1) };
    const time = new Date(this.#latest.time).toISOString().slice(0, 23).replace(/[:.]/g, "-");
    this.#queue
      .run(() => this.#write(`${time}-dart.txt`, content))
      .catch((problem) => logger.warning("error writing a crash record", problem));
  }

  /** The platform host keeps records of its own in the same folder. */
  async #write(name: string, content: string) {
    const { files, folder } = await firstValueFrom(this.#opened);
    await files.write(`${folder}/${name}`, new TextEncoder().encode(content));
    const names = (await files.list(folder)).filter((file) => !file.isDirectory).map((file) => file.name);
    for (const old of names.sort().slice(0, -keptRecords)) await files.remove(`${folder}/${old}`);
  }
}

export const appCrashStore = new AppCrashStore();
