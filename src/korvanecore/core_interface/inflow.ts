import { BinaryReader } from "@bufbuild/protobuf/wire";

/** Bytes that come in pieces and are taken in others. */
export class Inflow {
  position = 0;
  readonly #pieces: AsyncIterator<Uint8Array>;
  #bytes = new Uint8Array();

  constructor(pieces: AsyncIterable<Uint8Array>) {
    this.#pieces = pieces[Symbol.asyncIterator]();
  }

  async hasMore(): Promise<boolean> {
    return this.#bytes.length > 0 || this.#wait();
  }

  async take(size: number): Promise<Uint8Array> {
    while (this.#bytes.length < size) if (!(await this.#wait())) throw new RangeError("premature EOF");
    return this.#pass(size);
  }

  /** Reads something as soon as all of it has come. */
  async read<T>(read: (reader: BinaryReader, bytes: Uint8Array) => T): Promise<T> {
    for (;;) {
      const reader = new BinaryReader(this.#bytes);
      try {
        const result = read(reader, this.#bytes);
        this.#pass(reader.pos);
        return result;
      } catch (error) {
        if (!(error instanceof RangeError && (await this.#wait()))) throw error;
      }
    }
  }

  #pass(size: number) {
    const passed = this.#bytes.subarray(0, size);
    this.#bytes = this.#bytes.subarray(size);
    this.position += size;
    return passed;
  }

  async #wait() {
    const { done, value } = await this.#pieces.next();
    if (done) return false;
    const joined = new Uint8Array(this.#bytes.length + value.length);
    joined.set(this.#bytes);
    joined.set(value, this.#bytes.length);
    this.#bytes = joined;
    return true;
  }
}
