import { formatRecord } from "../../../core/logger/log_record.ts";
import { logRing } from "../../../core/logger/log_ring.ts";
import { appLogger } from "../../../core/logger/logger.ts";
import { redact } from "../../../core/logger/redact.ts";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { provider } from "../../../core/state/provider.ts";
import type { Ref } from "../../../core/state/ref.ts";
import { cutText } from "../../../core/utils/text/cut_text.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";
import { errorText } from "../../../korvanecore/rpc_texts.ts";
import { logPathResolverProvider } from "../../log/data/log_path_resolver.ts";
import { withoutSecrets } from "../../log/data/without_secrets.ts";
import { crashRecordsProvider } from "../data/crash_records.ts";
import type { DiagnosticsBundle } from "../model/diagnostics_bundle.ts";
import { collectAppDiagnostics } from "./app_diagnostics.ts";

const crashCount = 5;

/** In bytes; the core takes no message above 4 MiB. */
const limits = {
  proxies: 1_048_576,
  recentLog: 1_048_576,
  logFile: 262_144,
  crash: 131_072,
  coreArchive: 2_097_152,
  all: 3_670_016,
};

const logger = appLogger("Diagnostics");

export class DiagnosticsExporter {
  readonly #ref: Ref;

  constructor(ref: Ref) {
    this.#ref = ref;
  }

  /** Fails only when the core can't write the file; whatever else can't be had is left out. */
  async export(description: string, { unencrypted = false } = {}): Promise<DiagnosticsBundle> {
    const { files } = this.#ref.read(platformProvider);
    const core = this.#ref.read(korvaneCoreServiceProvider);
    const extraFiles: Record<string, Uint8Array> = {};
    const genericFiles: Record<string, Uint8Array> = {};

    const told = redact(description.trim(), "typed");
    if (told) extraFiles["description.txt"] = new TextEncoder().encode(cutText(told, 4000));
    extraFiles["app-info.json"] = new TextEncoder().encode(await collectAppDiagnostics(this.#ref, limits.proxies));
    const recentLog = logRing.view(null, "ALL", "").map(formatRecord).join("\n");
    extraFiles["app-logs.txt"] = await endOf(new TextEncoder().encode(recentLog), limits.recentLog);

    const logFile = this.#ref.read(logPathResolverProvider).appFile();
    const readLog = async () =>
      (await files.info(logFile)) && endOf(await files.read(logFile, 2 * limits.logFile), limits.logFile);
    const log = await orNone("the app log file could not be read", readLog());
    if (log) extraFiles["app.log"] = log;

    const crashes = this.#ref.read(crashRecordsProvider);
    const names = await orNone("the app crashes could not be listed", crashes.appCrashFiles());
    for (const name of names?.slice(-crashCount).reverse() ?? []) {
      const reading = crashes.readAppCrash(name, 2 * limits.crash).then((crash) => endOf(crash, limits.crash));
      const crash = await orNone(`the app crash ${name} could not be read`, reading);
      if (crash) genericFiles[`app-crash-${name}`] = crash;
    }

    const packing = core.coreInterface.backgroundDiagnostics({ unencrypted: true, inline: true });
    const archive = await orNone("no diagnostics from the background core", packing);
    if (archive) {
      const others = [...Object.values(extraFiles), ...Object.values(genericFiles)];
      const room = limits.all - others.reduce((sum, { length }) => sum + length, 0);
      if (archive.length <= Math.min(room, limits.coreArchive)) extraFiles["background-core.zip"] = archive;
      else logger.info(`the background core zip is too large to include: ${archive.length} bytes`);
    }

    const { path, encrypted } = await core.exportDiagnostics({ unencrypted, extraFiles, genericFiles });
    logger.info(`diagnostics written to ${path}, encrypted: ${encrypted}`);
    return { path, encrypted };
  }
}

export const diagnosticsExporterProvider = provider((ref) => new DiagnosticsExporter(ref));

/** The complaint is logged with the error. */
const orNone = <T>(complaint: string, work: Promise<T>): Promise<T | undefined> =>
  work.catch((error) => {
    logger.info(`${complaint}: ${errorText(error)}`);
    return undefined;
  });

/** To be given more than the limit: a cut may part a secret from the name by which it is recognised. */
const endOf = async (log: Uint8Array, limit: number) =>
  (await withoutSecrets(log, "secretsAndAddresses")).slice(-limit);
