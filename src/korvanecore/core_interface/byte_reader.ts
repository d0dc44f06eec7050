import { BinaryReader } from "@bufbuild/protobuf/wire";

type Read<T> = (reader: BinaryReader, bytes: Uint8Array) => T;

/** Reads values from a stream of byte chunks. The buffer is reused, so its bytes are valid only until the next read. */
export class ByteReader {
  position = 0;
  readonly #chunks: AsyncIterator<Uint8Array>;
  #buffer = new Uint8Array();
  /** The part of the buffer that has not been read yet. */
  #unread = this.#buffer;

  constructor(chunks: AsyncIterable<Uint8Array>) {
    this.#chunks = chunks[Symbol.asyncIterator]();
  }

  async hasMore(): Promise<boolean> {
    return this.#unread.length > 0 || this.#refill();
  }

  /** Reads one value, and tries again with more bytes as long as `read` runs past the end. */
  async read<T>(read: Read<T>): Promise<T> {
    for (;;) {
      const reader = new BinaryReader(this.#unread);
      try {
        const result = read(reader, this.#unread);
        this.#advance(reader.pos);
        return result;
      } catch (error) {
        await this.#refillIfTruncated(error);
      }
    }
  }

  /** Calls `read` until `size` bytes are consumed. It awaits only for more bytes: a promise per item would be slow. */
  async readEach(size: number, read: Read<void>): Promise<void> {
    const end = this.position + size;
    while (this.position < end) {
      const bytes = this.#unread.subarray(0, end - this.position);
      const reader = new BinaryReader(bytes);
      let consumed = 0;
      try {
        do {
          read(reader, bytes);
          consumed = reader.pos;
        } while (this.position + consumed < end);
        this.#advance(consumed);
      } catch (error) {
        this.#advance(consumed);
        if (this.position + this.#unread.length >= end) throw error; // no bytes are missing, so the data is invalid
        await this.#refillIfTruncated(error);
      }
    }
  }

  #advance(size: number) {
    this.#unread = this.#unread.subarray(size);
    this.position += size;
  }

  async #refillIfTruncated(error: unknown) {
    if (!(error instanceof RangeError && (await this.#refill()))) throw error;
  }

  async #refill() {
    const { done, value } = await this.#chunks.next();
    if (done) return false;
    const size = this.#unread.length + value.length;
    const buffer = this.#buffer.length < size ? new Uint8Array(2 * size) : this.#buffer;
    buffer.set(this.#unread);
    buffer.set(value, this.#unread.length);
    this.#unread = buffer.subarray(0, size);
    this.#buffer = buffer;
    return true;
  }
}
