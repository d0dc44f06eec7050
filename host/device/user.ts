import { Observable, Subject } from "rxjs";
import type { PickedFile } from "../../src/core/platform/device.ts";
import type { Switches } from "./switches.ts";

/** What the user does outside of the app that concerns it. */
export class User {
  readonly #switches: Switches;
  readonly #links = new Subject<string>();
  #unseenLinks: string[] = [];
  readonly #widgetCommands = new Set<string>();
  readonly #openedFiles = new Subject<void>();
  #waitingFiles: readonly PickedFile[] = [];
  #pick: PickedFile[] | null = null;

  constructor(switches: Switches) {
    this.#switches = switches;
  }

  /** Has the app in front of them again after they have left it. */
  opensApp() {
    if (this.#switches.now.lifecycle === "paused") this.#switches.turn({ lifecycle: "resumed" });
  }

  /** Follows a link that leads into the app; one that nobody hears starts the app, which then finds it. */
  opensLink(uri: string) {
    this.opensApp();
    if (this.#links.observed) this.#links.next(uri);
    else this.#unseenLinks.push(uri);
  }

  readonly links = new Observable<string>((subscriber) => {
    const subscription = this.#links.subscribe(subscriber);
    for (const uri of this.#unseenLinks.splice(0)) subscriber.next(uri);
    return subscription;
  });

  /** Taps a button of the home-screen widget, such as "connect" or "profile/1234". */
  tapsWidget(command: string) {
    this.#widgetCommands.add(command);
    this.opensLink(`korvane://widget/${command}`);
  }

  /** Whether the widget sent the command, which counts once. */
  takeWidgetCommand(command: string) {
    return this.#widgetCommands.delete(command);
  }

  /** Opens documents with the app. */
  opensFiles(files: readonly PickedFile[]) {
    this.opensApp();
    this.#waitingFiles = [...this.#waitingFiles, ...files];
    this.#openedFiles.next();
  }

  readonly openedFiles = this.#openedFiles.asObservable();

  takeOpenedFiles() {
    const files = this.#waitingFiles;
    this.#waitingFiles = [];
    return files;
  }

  /** Chooses these files in the next picker; a picker without a choice is cancelled. */
  picks(files: PickedFile[]) {
    this.#pick = files;
  }

  takePick() {
    const files = this.#pick;
    this.#pick = null;
    return files;
  }
}
