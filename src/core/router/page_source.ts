import type { ReactNode } from "react";

type View<Parameters> = (parameters: Parameters) => ReactNode;

/** Imports the module whose default export is a page's view. */
export type LoadView<Parameters> = () => Promise<{ readonly default: View<Parameters> }>;

/** Loads a page's view lazily: when it is first shown, or earlier by `usePrefetch`. */
export class PageSource<Parameters> {
  /** The view is undefined until `load` has finished. */
  View: View<Parameters> | undefined;
  readonly #load: LoadView<Parameters>;

  constructor(load: LoadView<Parameters>) {
    this.#load = load;
  }

  async load(): Promise<void> {
    this.View ??= (await this.#load()).default;
  }
}
