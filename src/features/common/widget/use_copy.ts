import { useEffect, useState } from "react";
import { jsonExporterProvider } from "../../../core/notification/json_exporter.ts";
import { useContainer } from "../../../core/state/react.tsx";

/** Puts a text on the clipboard; for a moment afterwards the first value says that it is there. */
export function useCopy(): readonly [boolean, (text: string) => Promise<void>] {
  const app = useContainer();
  const [copies, setCopies] = useState(0);
  const [isCopied, setCopied] = useState(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies: every copy starts the moment anew
  useEffect(() => {
    if (!isCopied) return;
    const timer = setTimeout(() => setCopied(false), 1400);
    return () => clearTimeout(timer);
  }, [isCopied, copies]);
  const copy = async (text: string) => {
    if (!(await app.read(jsonExporterProvider).copyQuietly("a text", text))) return;
    setCopied(true);
    setCopies((count) => count + 1);
  };
  return [isCopied, copy];
}
