import { appDirectoriesProvider } from "../../../core/directories/app_directories_provider.ts";
import { redact } from "../../../core/logger/redact.ts";
import type { FileInfo, Files } from "../../../core/platform/files.ts";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { requireValue } from "../../../core/state/async_value.ts";
import { provider } from "../../../core/state/provider.ts";
import { parseIso } from "../../../core/utils/format/local_iso.ts";
import { shorten } from "../../../core/utils/text/cut_text.ts";
import type * as core from "../../../korvanecore/generated/kcore/diagnostics_pb.ts";

/** What the core reports of a crash; the app describes its own in the same way. */
export type CrashReport = Pick<core.CrashReport, "name" | "crashedAt" | "source" | "isCrash">;

/** As much of a crash as a person reads, without what must not leave the device. */
export interface CrashExcerpt {
  readonly title: string;
  readonly text: string;
}

const appSource = "app_crashes";
const uncleanSource = "unclean_exits";

/** Kinds that the platform host records; the app's own errors don't end it. */
const crashKinds = ["android", "native", "anr"];

/** Where a log of the core turns into a crash. */
const goCrash = /^(?:panic: |fatal error: |runtime: |SIG[A-Z]+: |\[signal |hang: )/m;

/** A crash of the app explains an end of the VPN service that came within this time, in milliseconds. */
const longestDelay = 120_000;

/** What crashes of the app and of the core left behind. */
export class CrashRecords {
  readonly #files: Files;
  readonly #workingDir: string;

  constructor(files: Files, workingDir: string) {
    this.#files = files;
    this.#workingDir = workingDir;
  }

  /** The names of the app's own records, the oldest first. */
  async appCrashFiles(): Promise<string[]> {
    const files = await this.#list(appSource);
    return files
      .filter(({ name, isDirectory }) => !isDirectory && name.endsWith(".txt"))
      .map(({ name }) => name)
      .sort();
  }

  async appCrashReports(): Promise<CrashReport[]> {
    const names = (await this.appCrashFiles()).filter((name) => crashKinds.includes(kindOf(name)));
    return names.map((name) => ({ name, crashedAt: stampOf(name), source: appSource, isCrash: true }));
  }

  /** With `last`, only that many bytes from the end. */
  readAppCrash(name: string, last?: number): Promise<Uint8Array> {
    return this.#files.read(`${this.#workingDir}/${appSource}/${name}`, last);
  }

  removeAppCrash(name: string): Promise<void> {
    return this.#files.remove(`${this.#workingDir}/${appSource}/${name}`);
  }

  /** None when nothing readable is left. */
  async readCrashExcerpt(report: CrashReport): Promise<CrashExcerpt | null> {
    // Such a name could lead to any file of the app, which would then go into the report.
    if (report.name.split(/[/\\]/).includes("..")) return null;
    try {
      return await this.#excerptOf(report);
    } catch {
      return null;
    }
  }

  async #excerptOf(report: CrashReport): Promise<CrashExcerpt | null> {
    const { source, name } = report;
    switch (source) {
      case "oom_reports": {
        const title = "The core ran out of memory";
        return { title, text: `${title} (${source}/${name}).` };
      }
      case uncleanSource:
        return this.#uncleanExit(report);
      case appSource:
        return excerptFrom(await this.#read(`${source}/${name}`));
      default: {
        const log = await this.#read(source === "crash_reports" ? `${source}/${name}/go.log` : name);
        return excerptFrom(log.slice(Math.max(0, log.search(goCrash))));
      }
    }
  }

  /** The VPN service was gone without a stop: perhaps the app's own records say why. */
  async #uncleanExit(report: CrashReport): Promise<CrashExcerpt> {
    const { name } = report;
    const cause = await this.#causeOf(report).catch(() => null);
    const heartbeat = await this.#read(`${uncleanSource}/${name}/heartbeat.json`).catch(() => "");
    const lastSign = shorten(hidePrivate(heartbeat.replace(/\s+/g, " ").trim()), 500);
    const lines = [
      ...(cause
        ? [cause.excerpt.text, `(${appSource}/${cause.name}, ${uncleanSource}/${name})`]
        : [`The system ended the VPN service, or it crashed, while it ran (${uncleanSource}/${name}).`]),
      ...(lastSign ? [`last heartbeat: ${lastSign}`] : []),
    ];
    const title = "The VPN service ended without stopping";
    return {
      title: cause ? `${title}: ${cause.excerpt.title}` : title,
      text: shorten(lines.join("\n"), 3000, "\n…"),
    };
  }

  /** The first crash of the app from the service's end on, up to the next such end. */
  async #causeOf({ name, crashedAt }: CrashReport) {
    const begin = parseIso(crashedAt)?.getTime();
    if (begin === undefined) return null;
    const heartbeat = await this.#files.info(`${this.#workingDir}/${uncleanSource}/${name}/heartbeat.json`);
    let end = heartbeat && heartbeat.modified >= begin ? heartbeat.modified : begin + longestDelay;
    for (const exit of await this.#list(uncleanSource)) {
      const time = timeOf(exit.name);
      if (exit.isDirectory && time > begin && time < end) end = time;
    }
    for (const file of await this.appCrashFiles()) {
      const time = timeOf(file);
      if (kindOf(file) === "dart" || !(time >= begin && time <= end)) continue;
      const excerpt = excerptFrom(await this.#read(`${appSource}/${file}`));
      if (excerpt) return { name: file, excerpt };
    }
    return null;
  }

  #list(folder: string): Promise<FileInfo[]> {
    return this.#files.list(`${this.#workingDir}/${folder}`);
  }

  async #read(path: string): Promise<string> {
    const content = await this.#files.read(`${this.#workingDir}/${path}`);
    return new TextDecoder("utf-8", { fatal: true }).decode(content);
  }
}

export const crashRecordsProvider = provider(
  (ref) =>
    new CrashRecords(ref.watch(platformProvider).files, ref.watch(appDirectoriesProvider, requireValue).workingDir),
);

function excerptFrom(text: string): CrashExcerpt | null {
  const lines = text.split("\n");
  const title = lines.find((line) => line.trim())?.trim();
  if (!title) return null;
  return {
    title: shorten(hidePrivate(title), 200),
    text: shorten(hidePrivate(lines.slice(0, 60).join("\n").trimEnd()), 3000, "\n…"),
  };
}

const hidePrivate = (text: string) => redact(text, "secretsAndAddresses");

/** Such as "dart" for "2025-01-02T03-04-05-123-dart.txt". */
const kindOf = (name: string) => name.replace(/\.[^.]*$/, "").replace(/^.*-/, "");

/** The time at the beginning of a name, in ISO 8601; empty for a name that is too short for one. */
const stampOf = (name: string) =>
  name.length < 19 ? "" : `${name.slice(0, 10)}T${name.slice(11, 19).replaceAll("-", ":")}Z`;

const timeOf = (name: string) => parseIso(stampOf(name))?.getTime() ?? Number.NaN;
