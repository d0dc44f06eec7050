/** These links are one encoded text, the secret included. */
const encodedLink = /\b((?:vmess|ssr?|kenc):\/\/|korvane-enc:)[\w+/=-]+/gi;

/** Hides what links carry in secret: user names, passwords and tokens, and what a mail says. */
export function maskLink(text: string): string {
  const masked = text.replace(/\b(mailto:[^\s?:]*\?)[^\s\]]+/gi, "$1***").replace(encodedLink, "$1***");
  return masked.includes("://") ? masked.replace(/\S+/g, maskWord) : masked;
}

function maskWord(word: string): string {
  const start = word.indexOf("://");
  if (start < 0) return word;
  // Messages put links in brackets and sentences.
  const end = word.search(/[\])>"',.;]{0,3}$/);
  const link = word
    .slice(start, end)
    .replace(/:\/\/[^/?#]*@/g, "://***@")
    .replace(/\?[^#]*/g, "?***")
    // A link within a link may be encoded.
    .replace(/%3A%2F%2F[^#]*/gi, "%3A%2F%2F***");
  return word.slice(0, start) + link + word.slice(end);
}
