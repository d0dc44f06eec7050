import { runInWorker } from "../../../core/utils/async/worker_task.ts";

/** Of the image files that may hold codes. */
export const imageEndings = ["png", "jpg", "jpeg", "bmp", "gif", "webp"];

const mostCodes = 4;

export const startQrWorker = () => new Worker(new URL("./qr_worker.ts", import.meta.url), { type: "module" });

/** The texts of the QR codes in an image file; fails for what is no image. */
export async function decodeQrCodes(content: Uint8Array): Promise<readonly string[]> {
  const picture = new Blob([content as Uint8Array<ArrayBuffer>]);
  try {
    return (await runInWorker<string[]>(startQrWorker(), picture)).slice(0, mostCodes);
  } catch (error) {
    throw new Error(`not an image this app can read: ${(error as Error).message}`);
  }
}
