import type { Ref } from "../../../core/state/ref.ts";
import { uriUtilsProvider } from "../../../core/utils/uri_utils.ts";

/** Hands one of the app's files to the user; whether it went through. */
export function saveFileAs(ref: Pick<Ref, "read">, path: string): Promise<boolean> {
  return ref.read(uriUtilsProvider).tryShareFile(path);
}
