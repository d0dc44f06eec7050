import { create, type DescField, isFieldSet, type JsonValue } from "@bufbuild/protobuf";
import { isPlainObject } from "../../../core/utils/plain_json.ts";
import { isProxyFilter } from "../../../core/utils/text/text_checks.ts";
import { type Rule, RuleSchema } from "../../../korvanecore/generated/config/route_rule_pb.ts";

/** Rules as people pass them on: JSON in which every field goes by its tag number. */
export function writeRules(rules: readonly Rule[]): string {
  return JSON.stringify({ 1: rules.map(writeRule) });
}

/** Fails for a text that holds no rules, or a value of the wrong kind. */
export function readRules(text: string): readonly Rule[] {
  const json: JsonValue = JSON.parse(text);
  if (!isPlainObject(json)) throw new Error("Does not parse to a JSON object.");
  checkKeys(json);
  const rules = json[1];
  if (!Array.isArray(rules) || rules.length === 0) throw new Error("the text holds no rules");
  return rules.map(readRule);
}

function writeRule(rule: Rule) {
  const fields = RuleSchema.fields.filter((field) => isFieldSet(rule, field));
  return Object.fromEntries(fields.map(({ number, localName }) => [number, rule[localName as keyof Rule]]));
}

function readRule(json: JsonValue): Rule {
  if (!isPlainObject(json)) throw unexpected("an object", json);
  checkKeys(json);
  const known = RuleSchema.fields.filter(({ number }) => Object.hasOwn(json, number));
  const rule = create(
    RuleSchema,
    Object.fromEntries(known.map((field) => [field.localName, readField(field, json[field.number])])),
  );
  // The core refuses all options for one expression that it can't read. Turned off, the rule can still be mended.
  const isReadable = [...rule.domainRegexes, rule.proxyFilter ?? ""].every(isProxyFilter);
  return isReadable ? rule : { ...rule, enabled: false };
}

/** Rules that name their fields in words would lose those conditions, and then match all traffic. */
function checkKeys(message: object) {
  const key = Object.keys(message).find((key) => !/^\d+$/.test(key));
  if (key !== undefined) throw unexpected("a tag number", key);
}

function readField(field: DescField, value: JsonValue | undefined): unknown {
  if (field.fieldKind !== "list") return readValue(field, value);
  if (!Array.isArray(value)) throw unexpected("a list", value);
  return value.map((item) => readValue(field, item));
}

/** Numbers may also be written as text, and yes and no as numbers. */
function readValue(field: DescField, value: JsonValue | undefined): unknown {
  if (field.enum) {
    if (!/^-?\d+$/.test(String(value))) throw unexpected("a number", value);
    if (field.enum.values.some(({ number }) => number === Number(value))) return Number(value);
    // A choice of a later version. A list keeps a member in its place: without any, the rule would match everything.
    return field.fieldKind === "list" ? field.enum.values[0]?.number : undefined;
  }
  if (field === RuleSchema.field.enabled) {
    if (!/^(true|false|0|1)$/.test(String(value))) throw unexpected("true or false", value);
    return /^(true|1)$/.test(String(value));
  }
  if (field === RuleSchema.field.listOrder) {
    if (!/^\d+$/.test(String(value))) throw unexpected("a number", value);
    return Number(value);
  }
  if (typeof value !== "string") throw unexpected("a text", value);
  return value;
}

const unexpected = (expected: string, value: JsonValue | undefined) =>
  new Error(`Expected type ${expected}, got ${JSON.stringify(value)}`);
