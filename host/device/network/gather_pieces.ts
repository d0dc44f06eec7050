import { Observable } from "rxjs";
import type { HttpEvent } from "../../../src/core/platform/network.ts";
import { plainBytes } from "../plain_bytes.ts";

/** In milliseconds: about a frame. */
const longestWait = 16;
/** In bytes. The page reads a piece in one task, which has to stay short. */
const largestPiece = 128 * 1024;

/**
 * Each message on the socket costs the page a task, however small it is. So the pieces of an answer that follow each
 * other closely go as one; a piece that comes after a pause goes at once.
 */
export const gatherPieces = (answer: Observable<HttpEvent>) =>
  new Observable<HttpEvent>((subscriber) => {
    let waiting: Uint8Array[] = [];
    let size = 0;
    let timer: NodeJS.Timeout | undefined;
    const send = () => {
      clearTimeout(timer);
      timer = undefined;
      if (waiting.length === 0) return;
      const bytes = plainBytes(Buffer.concat(waiting));
      waiting = [];
      size = 0;
      timer = setTimeout(send, longestWait);
      subscriber.next({ kind: "data", bytes });
    };
    subscriber.add(() => clearTimeout(timer));
    return answer.subscribe({
      next(event) {
        if (event.kind !== "data") {
          send();
          return subscriber.next(event);
        }
        waiting.push(event.bytes);
        size += event.bytes.length;
        if (!timer || size >= largestPiece) send();
      },
      error(error) {
        send();
        subscriber.error(error);
      },
      complete() {
        send();
        subscriber.complete();
      },
    });
  });
