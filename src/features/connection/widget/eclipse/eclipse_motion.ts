import type { EclipseLook } from "../../model/connection_look.ts";
import { blend, easeInOut, easeOut } from "./curves.ts";
import type { EclipseTraffic } from "./eclipse_traffic.ts";

/** One moment of the button's face; its picture follows from this alone. */
export interface EclipseFrame {
  readonly look: EclipseLook;
  readonly previous: EclipseLook;
  /** Seconds since the look or the colour changed. */
  readonly time: number;
  /** Seconds that the face has been moving, in whichever look. */
  readonly phase: number;
  readonly color: string;
  /** What was shown at the moment of the change. */
  readonly previousColor: string;
  /** How strong the lights shine. */
  readonly traffic: EclipseTraffic;
}

/** What the face is asked to show. */
export interface EclipseInputs {
  readonly look: EclipseLook;
  readonly accent: string;
  readonly traffic: EclipseTraffic;
  /** Nothing moves at all. */
  readonly isStill: boolean;
  /** The look comes in, and then stands. */
  readonly isCalm: boolean;
}

/** Seconds after which every look has long come in. */
const settled = 10;
/** Here the wave lights the leaves on its way forwards, and the stem on its way back. */
const stillPhase = 1.2;

/** Seconds that a look moves. A tunnel that carries nothing should cost no battery. */
const restsAfter: Partial<Record<EclipseLook, number>> = { loading: 1, idle: 1, broken: 1, error: settled };

/** Milliseconds. What is quick, such as the ripple, is over early. The lights cost most, and shine for hours. */
function framePeriod(look: EclipseLook, age: number): number {
  if (age < 1.4) return 33;
  return look === "connected" ? 66 : 50;
}

export const logoColor = ({ previousColor, color, time }: Pick<EclipseFrame, "previousColor" | "color" | "time">) =>
  blend(previousColor, color, easeInOut(time / 0.45));

/** Turns what the face is asked to show into frames. All times are in seconds. */
export class EclipseMotion {
  #change: Pick<EclipseFrame, "look" | "previous" | "color" | "previousColor"> | undefined;
  #changedAt = Number.NEGATIVE_INFINITY;
  #leftConnectedAt = Number.NEGATIVE_INFINITY;
  #advancedAt = 0;
  #phase = 0;
  #traffic: EclipseTraffic = { download: 0, upload: 0 };

  /** The frame of this moment, and the milliseconds until the next one; none if it will stay as it is. */
  advance(inputs: EclipseInputs, now: number): { frame: EclipseFrame; period: number | null } {
    const { look, traffic, isStill, isCalm } = inputs;
    const change = this.#noteChange(inputs, now);
    if (isStill) this.#changedAt = Math.min(this.#changedAt, now - settled); // what was missed isn't made up for later
    const age = now - this.#changedAt;
    const isMoving = !isStill && age < (isCalm ? 3 : (restsAfter[look] ?? Number.POSITIVE_INFINITY));

    const passed = isMoving ? Math.min(0.15, now - this.#advancedAt) : 0; // after a pause it goes on where it was
    this.#advancedAt = now;
    this.#phase += passed;
    const levelOf = (light: keyof EclipseTraffic) =>
      isStill || isCalm ? traffic[light] : approach(this.#traffic[light], traffic[light], passed);
    this.#traffic = { download: levelOf("download"), upload: levelOf("upload") };

    const time = isMoving ? age : settled;
    const dawn = easeOut((time - 0.6) / 1.4);
    return {
      frame: {
        ...change,
        time,
        phase: isStill ? stillPhase : this.#phase,
        traffic: { download: this.#traffic.download * dawn, upload: this.#traffic.upload * dawn },
      },
      period: isMoving ? framePeriod(look, age) : null,
    };
  }

  #noteChange({ look, accent }: EclipseInputs, now: number) {
    const last = this.#change;
    if (last?.look === look && last.color === accent) return last;
    if (last?.look === "connected") this.#leftConnectedAt = now;
    const previousColor = last ? logoColor({ ...last, time: now - this.#changedAt }) : accent;
    // What was so before the page opened is no news, and neither is the end of a short interruption.
    const isNews = last && last.look !== "loading" && !(look === "connected" && now - this.#leftConnectedAt < 2);
    this.#changedAt = isNews ? now : now - settled;
    this.#change = { look, previous: last?.look ?? look, color: accent, previousColor };
    return this.#change;
  }
}

/** Light comes quickly and fades slowly. */
const approach = (level: number, target: number, seconds: number) =>
  level + (target - level) * (1 - Math.exp(-seconds / (target > level ? 0.8 : 2.5)));
