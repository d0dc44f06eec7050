/** What the content looks like. */
type ReceivedKind = "empty" | "html" | "other";

/** One entry for each name; several values are a list. */
export type ReceivedHeaders = Readonly<Record<string, string | readonly string[]>>;

export const shownBytes = 65_536;

/** What a download gave, or what the user pasted: kept to show it when nothing in it can be read. */
export class ReceivedSubscription {
  /** The first part of the content. */
  readonly text: string;
  /** All bytes of the content. */
  readonly size: number;
  readonly headers: ReceivedHeaders;

  constructor(bytes: Uint8Array, headers: ReceivedHeaders = {}) {
    this.text = new TextDecoder().decode(bytes.subarray(0, shownBytes));
    this.size = bytes.length;
    this.headers = headers;
  }

  static text(content: string): ReceivedSubscription {
    return new ReceivedSubscription(new TextEncoder().encode(content));
  }

  get kind(): ReceivedKind {
    const text = this.text.trimStart(); // a byte-order mark counts as white space
    if (text === "") return "empty";
    const start = text.slice(0, 512).toLowerCase();
    if (start.startsWith("<!doctype html") || (start.startsWith("<") && start.includes("<html"))) return "html";
    return start.startsWith("<") && this.#contentType.includes("text/html") ? "html" : "other";
  }

  /** "name: value" for each value. */
  get headerLines(): string {
    return Object.entries(this.headers)
      .flatMap(([name, values]) => [values].flat().map((value) => `${name}: ${value}`))
      .join("\n");
  }

  get #contentType() {
    const header = Object.entries(this.headers).find(([name]) => name.toLowerCase() === "content-type");
    return String(header?.[1]).toLowerCase();
  }

  toString(): string {
    return `ReceivedSubscription(${this.size} bytes, ${Object.keys(this.headers).length} headers)`;
  }
}
