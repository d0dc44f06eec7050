import type { PickedFile } from "../../../core/platform/device.ts";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import type { ProviderContainer } from "../../../core/state/container.ts";
import { imageEndings } from "../../qr_image/data/decode_qr_codes.ts";
import { qrImageNotifierProvider } from "../../qr_image/notifier/qr_image_notifier.ts";
import { addInTurn, addProfileNotifierProvider } from "./add_profile_notifier.ts";

type App = Pick<ProviderContainer, "read">;

export async function readClipboard(app: App): Promise<string> {
  return (await app.read(platformProvider).device.readClipboard()) ?? "";
}

/** It doesn't wait for its turn: the second tap of a double tap would add the text again. */
export async function addFromClipboard(app: App): Promise<void> {
  const text = await readClipboard(app);
  await app.read(addProfileNotifierProvider.notifier).addClipboard(text);
}

export async function addFromQrCode(app: App): Promise<void> {
  const text = await app.read(dialogNotifierProvider).showQrScanner();
  if (text !== undefined) await addInTurn(app, (adder) => adder.addClipboard(text));
}

/** Lets the user pick them. Of an image the QR codes count, each like a file. */
export async function addFromFiles(app: App): Promise<void> {
  if (app.read(qrImageNotifierProvider)) return; // still reads a picture that was picked before
  const files: PickedFile[] = [];
  for (const file of (await app.read(platformProvider).device.pickFiles({ several: true })) ?? []) {
    if (isImage(file)) {
      const texts = await app.read(qrImageNotifierProvider.notifier).image(file.content);
      files.push(...texts.map((text) => ({ name: file.name, content: new TextEncoder().encode(text) })));
    } else files.push(file);
  }
  await addInTurn(app, (adder) => adder.addFiles(files));
}

const isImage = ({ name }: PickedFile) => imageEndings.some((ending) => name.toLowerCase().endsWith(`.${ending}`));
