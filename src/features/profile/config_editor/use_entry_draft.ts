import { useState } from "react";
import type { JsonObject } from "../../../core/json/json.ts";
import { parseJson } from "../../../core/json/parse_json.ts";
import { writeJson } from "../../../core/json/write_json.ts";
import { type Check, entryFault, entryOf, type Fields, formOf, hasFault } from "./entry_form.ts";

export type EntryView = "form" | "json";

/** An entry while it is edited, in one of two views. Each begins with what the other one holds. */
export function useEntryDraft(given: JsonObject, check: Check) {
  /** As it was when the shown view was opened. */
  const [entry, setEntry] = useState(given);
  const [fields, setFields] = useState(() => formOf(given));
  /** None in the form. */
  const [json, setJson] = useState<string>();
  const [isChanged, setChanged] = useState(false);
  /** How often the shown view was refused; from the first time on it shows its faults. */
  const [refusals, setRefusals] = useState(0);

  const showForm = (next: JsonObject) => {
    setEntry(next);
    setFields(formOf(next));
    setJson(undefined);
  };
  const read = (): JsonObject | undefined => {
    if (json === undefined) return hasFault(fields, check) ? undefined : entryOf(fields, entry);
    if (entryFault(json, check.t) !== undefined) return undefined;
    const edited = parseJson(json) as JsonObject;
    if (!hasFault(formOf(edited), check)) return edited;
    showForm(edited); // where each fault has its place
    return undefined;
  };
  /** The entry as the shown view has it; none while that has a fault. */
  const take = (): JsonObject | undefined => {
    const edited = read();
    if (!edited) setRefusals(refusals + 1);
    return edited;
  };
  return {
    fields,
    json,
    isChanged,
    refusals,
    take,
    changeFields(next: Fields) {
      setFields(next);
      setChanged(true);
    },
    changeJson(next: string) {
      setJson(next);
      setChanged(true);
    },
    showView(view: EntryView) {
      const edited = take();
      if (!edited) return;
      setRefusals(0);
      if (view === "form") showForm(edited);
      else setJson(writeJson(edited, 2));
    },
  };
}
