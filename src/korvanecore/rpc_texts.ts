import type { DescEnum } from "@bufbuild/protobuf";
import { Code, ConnectError } from "@connectrpc/connect";
import { textOf } from "../core/utils/text_form.ts";

/** An enumeration's value as the core's API names it, such as "INVALID_SETTINGS". */
export const enumName = (schema: DescEnum, value: number): string => schema.value[value]?.name ?? String(value);

/** What an error says, without the prefixes of the libraries it came through; else its gRPC code. */
export function errorText(error: unknown): string {
  if (error instanceof ConnectError) return error.rawMessage || codeName(error.code);
  return error instanceof Error ? error.message : textOf(error);
}

const codeName = (code: Code) =>
  code === Code.Canceled ? "CANCELLED" : Code[code].replace(/(?!^)[A-Z]/g, "_$&").toUpperCase();
