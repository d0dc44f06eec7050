/** Null for what is no URL. `URL` can tell this by itself, but not in the oldest WebViews. */
export function parseUrl(text: string): URL | null {
  try {
    return new URL(text);
  } catch {
    return null;
  }
}
