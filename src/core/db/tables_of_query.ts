/*
 * Finds table names in Kysely's syntax tree, so that a watched query can be matched with the
 * changes that concern it.
 */
import type { CompiledQuery, TableNode } from "kysely";

/** Every table that the query names. */
export function tablesOf({ query }: CompiledQuery): ReadonlySet<string> {
  return tablesIn(query);
}

/** The table that the query changes, if it does. */
export function changedBy({ query }: CompiledQuery): ReadonlySet<string> {
  switch (query.kind) {
    case "InsertQueryNode":
      return tablesIn(query.into);
    case "UpdateQueryNode":
      return tablesIn(query.table);
    case "DeleteQueryNode":
      return tablesIn(query.from);
    default:
      // Selects end up here, and so does raw SQL, whose changes therefore go unannounced.
      return new Set();
  }
}

/**
 * Walks the whole tree with one shared set, so tables in joins and subqueries are found too. An
 * absent node adds nothing.
 */
function tablesIn(node: unknown, found = new Set<string>()): ReadonlySet<string> {
  if (typeof node !== "object" || node === null) return found;
  if ("kind" in node && node.kind === "TableNode") found.add((node as TableNode).table.identifier.name);
  else for (const part of Object.values(node)) tablesIn(part, found);
  return found;
}
