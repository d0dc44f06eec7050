/** A piece of HTML, in which every text that is put in is escaped. */
export class Html {
  readonly text: string;

  constructor(text: string) {
    this.text = text;
  }
}

export const html = (pieces: TemplateStringsArray, ...parts: readonly (string | Html | readonly Html[])[]) =>
  new Html(String.raw({ raw: pieces }, ...parts.map(escaped)));

function escaped(part: string | Html | readonly Html[]): string {
  if (typeof part === "string") return part.replace(/[&<>"]/g, (character) => `&#${character.charCodeAt(0)};`);
  return part instanceof Html ? part.text : part.map(escaped).join("");
}
