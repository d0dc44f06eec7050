import { Observable } from "rxjs";
import { appLogger } from "../../../core/logger/logger.ts";
import { askWorker } from "../../../core/utils/async/worker_task.ts";
import { startQrWorker } from "./decode_qr_codes.ts";

/** Why there is no picture. */
export type CameraProblem = "refused" | "missing" | "inUse";

export type CameraScan =
  | { readonly kind: "starting" }
  | { readonly kind: "looking" }
  | { readonly kind: "found"; readonly text: string }
  | { readonly kind: "failed"; readonly problem: CameraProblem };

const logger = appLogger("QrCodeScanner");

/** Shows what the camera sees, and ends with the first code in it. The camera is on for as long as somebody listens. */
export const scanWithCamera = (view: HTMLVideoElement): Observable<CameraScan> =>
  new Observable((subscriber) => {
    const fail = (problem: CameraProblem) => subscriber.next({ kind: "failed", problem });
    const worker = startQrWorker();
    subscriber.add(() => worker.terminate());

    const scan = async () => {
      subscriber.next({ kind: "starting" });
      const camera = await navigator.mediaDevices.getUserMedia({ video: wanted });
      const [track] = camera.getVideoTracks();
      track?.addEventListener("ended", () => fail("inUse"));
      subscriber.add(() => track?.stop()); // at once when nobody listens any more
      view.srcObject = camera;
      await view.play();
      subscriber.next({ kind: "looking" });
      while (!subscriber.closed) {
        await new Promise((resolve) => view.requestVideoFrameCallback(resolve));
        const picture = await createImageBitmap(view);
        const [text] = await askWorker<string[]>(worker, picture, [picture]);
        if (text === undefined) continue;
        subscriber.next({ kind: "found", text });
        subscriber.complete();
      }
    };
    scan().catch((error) => {
      if (subscriber.closed) return;
      logger.warning("the camera shows nothing", error);
      fail(problems[(error as Error).name] ?? "refused");
    });
  });

/** A code with a whole configuration in it has small modules. */
const wanted = { facingMode: "environment", width: { ideal: 1920 }, height: { ideal: 1080 } };

const problems: Readonly<Record<string, CameraProblem>> = {
  NotFoundError: "missing",
  NotReadableError: "inUse",
  AbortError: "inUse",
};
