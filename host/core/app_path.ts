import { resolve, sep } from "node:path";
import { Code, ConnectError } from "@connectrpc/connect";
import type { CoreDirectories } from "./core_context.ts";

/** The path of a request, refused when it leads out of the app's directories. */
export function appPath(directories: CoreDirectories, path: string) {
  const full = resolve(path);
  const inside = Object.values(directories).some((directory) => full.startsWith(resolve(directory) + sep));
  if (!inside) throw new ConnectError("the path lies outside the app's directories", Code.InvalidArgument);
  return full;
}
