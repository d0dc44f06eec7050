import { BinaryReader } from "@bufbuild/protobuf/wire";

type Read<T> = (reader: BinaryReader, bytes: Uint8Array) => T;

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

  /** Reads something as soon as all of it has come. */
  async read<T>(read: Read<T>): Promise<T> {
    for (;;) {
      const reader = new BinaryReader(this.#bytes);
      try {
        const result = read(reader, this.#bytes);
        this.#pass(reader.pos);
        return result;
      } catch (error) {
        await this.#waitIfCut(error);
      }
    }
  }

  /** Reads thing after thing from the next `size` bytes. A promise for each of thousands would cost more than they do. */
  async readEach(size: number, read: Read<void>): Promise<void> {
    const end = this.position + size;
    while (this.position < end) {
      const bytes = this.#bytes.subarray(0, end - this.position);
      const reader = new BinaryReader(bytes);
      let done = 0;
      try {
        do {
          read(reader, bytes);
          done = reader.pos;
        } while (this.position + done < end);
        this.#pass(done);
      } catch (error) {
        this.#pass(done);
        if (this.position + this.#bytes.length >= end) throw error; // all of it has come
        await this.#waitIfCut(error);
      }
    }
  }

  #pass(size: number) {
    this.#bytes = this.#bytes.subarray(size);
    this.position += size;
  }

  async #waitIfCut(error: unknown) {
    if (!(error instanceof RangeError && (await this.#wait()))) throw error;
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
