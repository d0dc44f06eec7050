/** Windows 11 still calls itself "Windows 10"; only its build number tells. */
export function readableOsVersion(text: string): string {
  const build = Number(/\bbuild (\d+)/i.exec(text)?.[1] ?? 0);
  return build >= 22000 ? text.replace(/Windows 10(?![\d.])/, "Windows 11") : text;
}
