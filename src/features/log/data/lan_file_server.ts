import { BehaviorSubject, combineLatest, map, type Observable } from "rxjs";
import { asyncProvider, family } from "../../../core/state/provider.ts";
import { secureRandomBelow } from "../../../core/utils/secure_random.ts";
import { type LanAnswer, type LanRequest, serveOnLan } from "../../common/data/serve_on_lan.ts";

export interface OfferedFile {
  readonly url: string;
  /** Whether a phone has got all of it. */
  readonly isDownloaded: boolean;
}

/** Offers one of the app's files to phones on the local network, for as long as somebody watches. */
export const lanFileServerProvider = family((path: string) =>
  asyncProvider(
    (ref): Observable<OfferedFile> => {
      const name = fileName(path);
      const isDownloaded = new BehaviorSubject(false);
      const answer = ({ method }: LanRequest): LanAnswer => {
        if (method !== "GET" && method !== "HEAD") return { status: 405, headers: [["allow", "GET, HEAD"]] };
        return {
          status: 200,
          type: typeOf(name),
          headers: [["content-disposition", asAttachment(name)]],
          file: path,
          onSent: () => method === "GET" && isDownloaded.next(true),
        };
      };
      const token = Array.from({ length: 24 }, () => characters.charAt(secureRandomBelow(64))).join("");
      return combineLatest([serveOnLan(ref, { token, answer }), isDownloaded]).pipe(
        map(([url, isDownloaded]) => ({ url: `${url}/${encodeURIComponent(name)}`, isDownloaded })),
      );
    },
    { disposeDelay: 0 },
  ),
);

const characters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_";

export const fileName = (path: string) => path.slice(path.lastIndexOf("/") + 1);

function typeOf(name: string): string {
  if (/\.(txt|log)$/i.test(name)) return "text/plain; charset=utf-8";
  return /\.zip$/i.test(name) ? "application/zip" : "application/octet-stream";
}

/** Headers are in ASCII; browsers that know the second form take the name from there. */
const asAttachment = (name: string) =>
  `attachment; filename="${name.replace(/"/g, "").replace(/[^ -~]/g, "_")}"; filename*=UTF-8''${encodeURIComponent(name)}`;
