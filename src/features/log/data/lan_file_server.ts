import { BehaviorSubject, combineLatest, type Observable } from "rxjs";
import { asyncProvider, family } from "../../../core/state/provider.ts";
import { secureRandomBelow } from "../../../core/utils/secure_random.ts";
import { isSameSecret, type LanAnswer, type LanRequest, serveOnLan } from "../../common/data/serve_on_lan.ts";

interface OfferedFile {
  readonly url: string;
  /** Whether a phone has got all of it. */
  readonly isDownloaded: boolean;
}

/** Offers one of the app's files to phones on the local network, for as long as somebody watches. */
export const lanFileServerProvider = family((file: string) =>
  asyncProvider(
    (ref): Observable<OfferedFile> => {
      const name = fileName(file);
      const isDownloaded = new BehaviorSubject(false);
      const answer = ({ method }: LanRequest): LanAnswer => {
        if (method !== "GET" && method !== "HEAD") return { status: 405, headers: [["allow", "GET, HEAD"]] };
        return {
          status: 200,
          type: typeOf(name),
          headers: [["content-disposition", asAttachment(name)]],
          file,
          onSent: () => method === "GET" && isDownloaded.next(true),
        };
      };
      const token = Array.from({ length: 24 }, () => characters.charAt(secureRandomBelow(64))).join("");
      const path = `/${token}/${encodeURIComponent(name)}`;
      const isAt = (path: string) => isSameSecret(path.split("/")[1] ?? "", token); // the name is for the reader
      return combineLatest({ url: serveOnLan(ref, { path, isAt, answer }), isDownloaded });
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
