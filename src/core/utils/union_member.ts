import { textForm } from "./format/text_form.ts";
import { sameValue } from "./same_value.ts";

/** A member of a closed union of classes: its name and fields tell whether two are equal, and what logs say. */
export abstract class UnionMember {
  abstract readonly name: string;

  equals(other: unknown): boolean {
    return other instanceof UnionMember && sameValue({ ...this }, { ...other });
  }

  toString(): string {
    const { name, ...fields } = this;
    return textForm(name, fields);
  }
}
