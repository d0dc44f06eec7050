import { combineLatest, map, type Observable } from "rxjs";
import { readTranslations } from "../../../core/localization/translations_provider.ts";
import { AsyncNotifier } from "../../../core/state/notifier.ts";
import { asyncNotifierProvider } from "../../../core/state/provider.ts";
import { serveOnLan } from "../../common/data/serve_on_lan.ts";
import { type PhoneEntry, PhoneImportServer, type ReceivedLinks } from "./phone_import_server.ts";

interface PhoneImportState extends ReceivedLinks {
  /** Where a phone finds the page. */
  readonly url: string;
}

/** Takes links from phones on the local network, for as long as somebody watches. */
export class PhoneImport extends AsyncNotifier<PhoneImportState> {
  #server: PhoneImportServer | undefined;

  build(): Observable<PhoneImportState> {
    const server = new PhoneImportServer(readTranslations(this.ref));
    this.#server = server;
    return combineLatest([serveOnLan(this.ref, server), server.received]).pipe(
      map(([url, received]) => ({ url, ...received })),
    );
  }

  /** The user has decided about the link. */
  handled(entry: PhoneEntry): void {
    this.#server?.handled(entry);
  }
}

export const phoneImportProvider = asyncNotifierProvider(() => new PhoneImport(), { disposeDelay: 0 });
