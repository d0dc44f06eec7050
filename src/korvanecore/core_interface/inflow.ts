import { BinaryReader } from "@bufbuild/protobuf/wire";

/** Bytes that come in pieces and are taken in others. What was taken holds until more is asked for. */
export class Inflow {
  position = 0;
  readonly #pieces: AsyncIterator<Uint8Array>;
  #room = new Uint8Array();
  /** Those in the room that were not taken yet. */
  #bytes = this.#room;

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
    const size = this.#bytes.length + value.length;
    const room = this.#room.length < size ? new Uint8Array(2 * size) : this.#room;
    room.set(this.#bytes);
    room.set(value, this.#bytes.length);
    this.#bytes = room.subarray(0, size);
    this.#room = room;
    return true;
  }
}
