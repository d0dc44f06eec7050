/** A value as logs and reports write it: "ProfileFailure.download(problem: dns, statusCode: null)". */
export function textForm(name: string, fields: object): string {
  return `${name}(${textOfFields(fields)})`;
}

/** Like `String`, but shows what lists and records hold, and an absent value as "null"; never throws. */
export function textOf(value: unknown): string {
  if (value === undefined) return "null";
  try {
    if (Array.isArray(value) || value instanceof Set || value instanceof Map) {
      return `[${[...value].map(textOf).join(", ")}]`;
    }
    return hasNoText(value) ? `{${textOfFields(value)}}` : String(value);
  } catch {
    return "(no text)";
  }
}

/** Whether `String` says no more than "[object Object]", or nothing at all. */
function hasNoText(value: unknown): value is object {
  if (typeof value !== "object" || value === null) return false;
  return !("toString" in value) || value.toString === Object.prototype.toString;
}

function textOfFields(fields: object): string {
  return Object.entries(fields)
    .map(([name, value]) => `${name}: ${textOf(value)}`)
    .join(", ");
}
