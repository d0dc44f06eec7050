/**
 * Equality by value: deep in arrays, maps, sets, dates, binary data and plain records. An instance of a class is
 * compared by its `equals` method; without one, and for functions, only the very same object is equal.
 */
export function sameValue(a: unknown, b: unknown): boolean {
  if (a === b || Object.is(a, b)) return true;
  if (!isObject(a) || !isObject(b)) return false;
  if (Array.isArray(a)) return Array.isArray(b) && sameList(a, b);
  if (ArrayBuffer.isView(a)) return ArrayBuffer.isView(b) && sameBytes(a, b);
  const prototype = Object.getPrototypeOf(a);
  if (prototype === Object.prototype || prototype === null) return isRecord(b) && sameRecord(a, b);
  if (a instanceof Date) return b instanceof Date && Object.is(a.getTime(), b.getTime());
  if (a instanceof Map) return b instanceof Map && sameMap(a, b);
  if (a instanceof Set) return b instanceof Set && sameSet(a, b);
  return "equals" in a && typeof a.equals === "function" && a.equals(b) === true;
}

type PlainRecord = Record<string, unknown>;

function isObject(value: unknown): value is PlainRecord {
  return typeof value === "object" && value !== null;
}

function isRecord(value: object): boolean {
  const prototype = Object.getPrototypeOf(value);
  return prototype === Object.prototype || prototype === null;
}

function sameList(a: readonly unknown[], b: readonly unknown[]): boolean {
  if (a.length !== b.length) return false;
  for (let i = 0; i < a.length; i++) if (!sameValue(a[i], b[i])) return false;
  return true;
}

function sameRecord(a: PlainRecord, b: PlainRecord): boolean {
  const keys = Object.keys(a);
  if (keys.length !== Object.keys(b).length) return false;
  for (const key of keys) if (!Object.hasOwn(b, key) || !sameValue(a[key], b[key])) return false;
  return true;
}

function sameBytes(a: ArrayBufferView, b: ArrayBufferView): boolean {
  // The tag, not the class: Node.js hands out a subclass of Uint8Array.
  if (Object(a)[Symbol.toStringTag] !== Object(b)[Symbol.toStringTag] || a.byteLength !== b.byteLength) return false;
  const left = new Uint8Array(a.buffer, a.byteOffset, a.byteLength);
  const right = new Uint8Array(b.buffer, b.byteOffset, b.byteLength);
  for (let i = 0; i < left.length; i++) if (left[i] !== right[i]) return false;
  return true;
}

function sameMap(a: ReadonlyMap<unknown, unknown>, b: ReadonlyMap<unknown, unknown>): boolean {
  if (a.size !== b.size) return false;
  const unmatched: unknown[] = [];
  for (const entry of a) {
    if (!b.has(entry[0])) unmatched.push(entry);
    else if (!sameValue(entry[1], b.get(entry[0]))) return false;
  }
  return (
    unmatched.length === 0 ||
    sameMembers(
      unmatched,
      [...b].filter(([key]) => !a.has(key)),
    )
  );
}

function sameSet(a: ReadonlySet<unknown>, b: ReadonlySet<unknown>): boolean {
  if (a.size !== b.size) return false;
  const unmatched = [...a].filter((member) => !b.has(member));
  return (
    unmatched.length === 0 ||
    sameMembers(
      unmatched,
      [...b].filter((member) => !a.has(member)),
    )
  );
}

/** For keys and members that are objects, which maps and sets find by identity only. */
function sameMembers(a: readonly unknown[], b: unknown[]): boolean {
  return a.every((member) => {
    const found = b.findIndex((other) => sameValue(member, other));
    if (found >= 0) b.splice(found, 1);
    return found >= 0;
  });
}
