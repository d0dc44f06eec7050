import { appSeen } from "./ambient_motion.ts";
import { FrameLoad } from "./frame_load.ts";

interface Subscriber {
  readonly interval: number;
  readonly onTick: () => void;
}

/** The one timer behind all ambient motion. It stands still while nobody sees the app or nothing moves. */
class Clock {
  readonly #load = new FrameLoad();
  #subscribers: readonly Subscriber[] = [];
  #timer: ReturnType<typeof setInterval> | undefined;
  #interval: number | null = null;

  constructor() {
    appSeen.subscribe(() => this.#retime());
    this.#load.interval.subscribe(() => this.#retime());
  }

  /** Seconds; only differences mean something. */
  get now(): number {
    return performance.now() / 1000;
  }

  /** Ticks at least that often, in milliseconds, as far as the device keeps up. Returns what ends it. */
  subscribe(interval: number, onTick: () => void): () => void {
    const subscriber = { interval, onTick };
    this.#subscribers = [...this.#subscribers, subscriber];
    this.#retime();
    return () => {
      this.#subscribers = this.#subscribers.filter((other) => other !== subscriber);
      this.#retime();
    };
  }

  #retime() {
    const isRunning = appSeen.value && this.#subscribers.length > 0;
    const wanted = Math.min(...this.#subscribers.map(({ interval }) => interval));
    const interval = isRunning ? Math.max(wanted, this.#load.interval.value) : null;
    if (interval === this.#interval) return;
    this.#interval = interval;
    clearInterval(this.#timer);
    if (interval !== null) this.#timer = setInterval(() => requestAnimationFrame(() => this.#tick()), interval);
  }

  #tick() {
    if (this.#interval === null) return;
    const start = performance.now();
    for (const { onTick } of this.#subscribers) onTick();
    // A task set up here runs after the frame is drawn.
    setTimeout(() => {
      const end = performance.now();
      this.#load.add(end - start, end);
    });
  }
}

export const AmbientClock = new Clock();
