import { catchError, firstValueFrom, map, of } from "rxjs";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import type { Reader } from "../../../core/state/ref.ts";
import { isLocalNetwork } from "../../../core/utils/addresses/is_local_network.ts";

/** `expired` is an address that the TV no longer serves, `busy` a TV on which too many links wait. */
type SendToTvResult = "sent" | "notTvCode" | "expired" | "busy" | "unreachable";

/** Hands a link to the TV that shows the code; its user then decides about it. */
export async function sendLinkToTv(ref: Reader, code: string, link: string): Promise<SendToTvResult> {
  const url = parseTvImportCode(code);
  if (!url) return "notTvCode";
  const answer = ref.read(platformProvider).network.request(
    {
      url,
      method: "POST",
      headers: [["content-type", "application/x-www-form-urlencoded; charset=utf-8"]],
      keepRedirect: true,
      sendTimeout: 8000,
      receiveTimeout: 10_000,
    },
    of(new TextEncoder().encode(String(new URLSearchParams({ link })))),
  );
  // The first event is the answer's head; nobody needs the rest.
  return firstValueFrom(
    answer.pipe(
      map((event) => (event.kind === "head" && results[event.status]) || "unreachable"),
      catchError(() => of("unreachable" as const)),
    ),
  );
}

const results: Readonly<Record<number, SendToTvResult>> = { 200: "sent", 303: "sent", 404: "expired", 429: "busy" };

/** The address in the code, with or without its scheme; null for anything that no TV shows. */
function parseTvImportCode(text: string): string | null {
  const [, authority, host = "", port, path] = tvAddress.exec(text.trim()) ?? [];
  return isLocalNetwork(host.replace(/[[\]]/g, "")) && Number(port) < 65_536 ? `http://${authority}${path}` : null;
}

const tvAddress = /^(?:http:\/\/)?(([\d.]+|\[[\da-f:.]+\]):(\d{1,5}))(\/\d{6})$/i;
