/**
 * A JSON value that is written again just as it was read: members keep their order, whatever their names, and numbers
 * every digit. Values are never changed in place; equal ones are equal for `sameValue`.
 */
export type Json = null | boolean | string | JsonNumber | JsonList | JsonObject;

export interface JsonNumber {
  readonly digits: string;
}
export type JsonList = readonly Json[];
export type JsonObject = ReadonlyMap<string, Json>;

/** Member names and list indices, from the outside in. */
export type JsonPath = readonly (string | number)[];

export const isJsonList = (value: Json | undefined): value is JsonList => Array.isArray(value);
export const isJsonObject = (value: Json | undefined): value is JsonObject => value instanceof Map;
export const isJsonNumber = (value: Json | undefined): value is JsonNumber =>
  typeof value === "object" && value !== null && "digits" in value;

/** What can be written as a literal in code; none of its names may be a whole number, those would come first. */
export type JsonLiteral =
  null | boolean | string | number | readonly JsonLiteral[] | { readonly [name: string]: JsonLiteral };

export function jsonOf(literal: { readonly [name: string]: JsonLiteral }): JsonObject;
export function jsonOf(literal: JsonLiteral): Json;
export function jsonOf(literal: JsonLiteral): Json {
  if (typeof literal === "number") return { digits: String(literal) };
  if (typeof literal !== "object" || literal === null) return literal;
  if (Array.isArray(literal)) return literal.map((item: JsonLiteral) => jsonOf(item));
  return new Map(Object.entries(literal).map(([name, value]) => [name, jsonOf(value)]));
}
