/** Modules of whole device pixels, so that their edges are sharp; `quiet` is the white around them. */
export function qrSizes(
  count: number,
  size: number,
  maxWidth = size,
  pixelRatio = 1,
): { module: number; quiet: number } {
  const room = Math.min(Math.max(size, maxWidth), Math.max(size, 344));
  const fitting = (width: number) => Math.floor(((width - 24) / count) * pixelRatio) / pixelRatio;
  let module = fitting(size);
  // Small modules are hard to scan, so these may take the room that there is.
  if (module < 4) module = Math.min(4, Math.max(module, fitting(room)));
  if (module <= 0) module = (size - 24) / count;
  return { module, quiet: Math.min(16, Math.max(12, 4 * module)) };
}
