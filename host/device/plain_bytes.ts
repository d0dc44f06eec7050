/** Node.js' buffers differ from what the page receives, for instance in `slice` and `toString`. */
export const plainBytes = (buffer: Buffer) => new Uint8Array(buffer.buffer, buffer.byteOffset, buffer.byteLength);
