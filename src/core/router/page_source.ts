import type { ReactNode } from "react";

type View<Parameters> = (parameters: Parameters) => ReactNode;

/** The file of a view, which is its default export. */
export type LoadView<Parameters> = () => Promise<{ readonly default: View<Parameters> }>;

/** A page's view, whose code comes when it is first needed or in a quiet moment before. */
export class PageSource<Parameters> {
  /** None until it is loaded. */
  View: View<Parameters> | undefined;
  readonly #load: LoadView<Parameters>;

  constructor(load: LoadView<Parameters>) {
    this.#load = load;
  }

  async load(): Promise<void> {
    this.View ??= (await this.#load()).default;
  }
}
