/** Gives a host outside ASCII its one form that servers know; any other URL comes back byte for byte. */
export function normalizeUrlHost(url: string): string {
  const parts = /^([a-z][a-z\d+.-]*:\/\/(?:[^/?#\\]*@)?)([^/?#\\@:[\]]+)(.*)$/is.exec(url);
  if (!parts) return url;
  const [, start, host = "", rest] = parts;
  if (!/[%\u0080-\uffff]/.test(host)) return url;
  try {
    new URL(url);
    return start + new URL(`http://${host}`).hostname + rest;
  } catch {
    return url;
  }
}
