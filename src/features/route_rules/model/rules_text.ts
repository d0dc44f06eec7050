import { create, type DescField, isFieldSet, type JsonValue } from "@bufbuild/protobuf";
import { isJsonObject } from "../../../core/utils/plain_json.ts";
import { isProxyFilter } from "../../../core/utils/text/text_checks.ts";
import { type Rule, RuleSchema } from "../../../korvanecore/generated/config/route_rule_pb.ts";

/** Rules as people pass them on: JSON in which every field goes by its tag number. */
export function writeRules(rules: readonly Rule[]): string {
  return JSON.stringify({ 1: rules.map(writeRule) });
}

/** Fails for a text that holds no rules, or a value that would make a rule mean something else. */
export function readRules(text: string): readonly Rule[] {
  const json: JsonValue = JSON.parse(text);
  if (!isJsonObject(json)) throw new Error("Does not parse to a JSON object.");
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
  if (!isJsonObject(json)) throw unexpected("an object", json);
  checkKeys(json);
  const known = RuleSchema.fields.filter(({ number }) => Object.hasOwn(json, number));
  return create(
    RuleSchema,
    Object.fromEntries(known.map((field) => [field.localName, readField(field, json[field.number])])),
  );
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
    const choice = field.enum.values.find(({ number }) => String(number) === String(value));
    if (!choice) throw unexpected(`one of ${field.enum.name}`, value);
    return choice.number;
  }
  if (field === RuleSchema.field.enabled) {
    if (!/^(true|false|0|1)$/.test(String(value))) throw unexpected("true or false", value);
    return /^(true|1)$/.test(String(value));
  }
  if (field === RuleSchema.field.listOrder) {
    if (!/^\d{1,9}$/.test(String(value))) throw unexpected("a number", value);
    return Number(value);
  }
  if (typeof value !== "string") throw unexpected("a text", value);
  // One expression that the core can't read makes it refuse all options.
  const isExpression = field === RuleSchema.field.domainRegexes || field === RuleSchema.field.proxyFilter;
  if (isExpression && !isProxyFilter(value)) throw unexpected("a regular expression", value);
  return value;
}

const unexpected = (expected: string, value: JsonValue | undefined) =>
  new Error(`Expected type ${expected}, got ${JSON.stringify(value)}`);
