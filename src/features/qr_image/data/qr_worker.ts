import { decodeQRBatch } from "qr/decode.js";
import { workerTask } from "../../../core/utils/async/worker_task.ts";

const longestSide = 4096; // more pixels show no more of a code, and a phone may not have the memory

/** A file is worth every effort; of a camera's pictures the next one may be better. */
const everyEffort = { effort: Number.POSITIVE_INFINITY, timeLimit: Number.POSITIVE_INFINITY };

workerTask(async (picture: Blob | ImageBitmap): Promise<string[]> => {
  const isFile = picture instanceof Blob;
  const pixels = pixelsOf(isFile ? await createImageBitmap(picture) : picture);
  const { width, height } = pixels;
  const [found = []] = await decodeQRBatch([pixels], { maxSize: { width, height }, ...(isFile && everyEffort) });
  return [...new Set(found.flatMap((text) => (typeof text === "string" && text ? [text] : [])))];
});

function pixelsOf(image: ImageBitmap): ImageData {
  const scale = Math.min(1, longestSide / Math.max(image.width, image.height));
  const width = Math.ceil(image.width * scale);
  const height = Math.ceil(image.height * scale);
  const canvas = new OffscreenCanvas(width, height).getContext("2d") as OffscreenCanvasRenderingContext2D;
  canvas.fillStyle = "white"; // behind a code with a transparent background
  canvas.fillRect(0, 0, width, height);
  canvas.drawImage(image, 0, 0, width, height);
  image.close();
  return canvas.getImageData(0, 0, width, height);
}
