/*
 * Moves the user's choices between the database and the clipboard or a file. An export reads the
 * flags of both modes and hands the text to the exporter as a promise; an import gets a text,
 * checks it and then gives it to the data source. The exporter and importer tell the user about
 * failures, so the methods here just pass on a boolean.
 */
import { PkgFlag } from "../../../core/db/tables.ts";
import type { AppProxyMode } from "../../../core/model/app_proxy_mode.ts";
import { jsonExporterProvider } from "../../../core/notification/json_exporter.ts";
import { jsonImporterProvider } from "../../../core/notification/json_importer.ts";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { provider } from "../../../core/state/provider.ts";
import type { Ref } from "../../../core/state/ref.ts";
import { appProxyDataSourceProvider } from "../data/app_proxy_dao.ts";
import { readBackup, writeBackup } from "../model/per_app_proxy_backup.ts";

/** Takes the user's selections of both modes out and in. Answers whether that was done. */
export class AppBackupExchange {
  readonly #ref: Ref;

  constructor(ref: Ref) {
    this.#ref = ref;
  }

  exportClipboard(): Promise<boolean> {
    // The promise goes in without being awaited, so that a failed read of the database is reported
    // by the exporter like a failed copy.
    return this.#ref.read(jsonExporterProvider).copy("app selection", this.#exportJson());
  }

  /** The file holds the text as one JSON string, as it has always done. */
  exportFile(): Promise<boolean> {
    const text = this.#exportJson().then((json) => JSON.stringify(json));
    return this.#ref.read(jsonExporterProvider).save("app selection", "app-based routing.json", text);
  }

  importClipboard(): Promise<boolean> {
    // Null would end the import quietly, as when no file is picked, so a clipboard without text
    // must become a string here.
    return this.#import(async () => (await this.#ref.read(platformProvider).device.readClipboard()) ?? "");
  }

  importFile(): Promise<boolean> {
    return this.#import(async () => {
      const file = await this.#ref.read(jsonImporterProvider).pickFile();
      // Undoes the outer encoding of `exportFile`; null, for no file, passes through untouched.
      return file && String(JSON.parse(file));
    });
  }

  #import(readText: () => Promise<string | null>) {
    return this.#ref.read(jsonImporterProvider).run("app selection", async () => {
      const text = await readText();
      if (text === null) return false;
      // `readBackup` throws before `importPkgs` is called, so a bad text leaves the selections as
      // they were.
      await this.#ref.read(appProxyDataSourceProvider).importPkgs(readBackup(text));
      return true;
    });
  }

  async #exportJson() {
    const dao = this.#ref.read(appProxyDataSourceProvider);
    const read = async (mode: AppProxyMode) => ({
      selected: await dao.getPkgsByFlag(PkgFlag.userSelection, mode),
      deselected: await dao.getPkgsByFlag(PkgFlag.forceDeselection, mode),
    });
    // Automatic selections aren't read: they depend on the makers' list and come back with the
    // next download.
    return writeBackup({ include: await read("include"), exclude: await read("exclude") });
  }
}

export const appBackupExchangeProvider = provider((ref) => new AppBackupExchange(ref));
