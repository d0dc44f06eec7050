import type { DescEnum } from "@bufbuild/protobuf";
import { Code, ConnectError } from "@connectrpc/connect";
import { textOf } from "../core/utils/format/text_form.ts";

/** Returns the name of an enum value in the core's API, such as "INVALID_SETTINGS". */
export const enumName = (schema: DescEnum, value: number): string => schema.value[value]?.name ?? String(value);

/** Returns an error's message without the prefixes that libraries add, or its gRPC code if the message is empty. */
export function errorText(error: unknown): string {
  if (error instanceof ConnectError) return error.rawMessage || codeName(error.code);
  return error instanceof Error ? error.message : textOf(error);
}

const codeName = (code: Code) =>
  code === Code.Canceled ? "CANCELLED" : Code[code].replace(/(?!^)[A-Z]/g, "_$&").toUpperCase();
