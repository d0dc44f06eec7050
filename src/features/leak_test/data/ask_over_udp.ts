import {
  EMPTY,
  firstValueFrom,
  from,
  ignoreElements,
  map,
  merge,
  mergeMap,
  of,
  Subject,
  switchMap,
  tap,
  timer,
} from "rxjs";
import type { Datagram, Endpoint, Network } from "../../../core/platform/network.ts";

/** For everything that a question over UDP has to wait for. */
export const udpTimeout = 4000;

/** Datagrams get lost, so the question goes out again and again. */
const sendingTimes = [0, 500, 1500, 3500];

interface Question<T> {
  /** The device's address from which it is asked. */
  readonly from: string;
  /** The question and where it goes, once it is known from which port. */
  readonly prepare: (local: Endpoint) => Promise<Datagram>;
  /** Null for a datagram that is no answer; anybody may send one. */
  readonly read: (bytes: Uint8Array) => T | null;
}

/** Null when no answer comes in time. */
export function askOverUdp<T>(network: Network, { from: host, prepare, read }: Question<T>): Promise<T | null> {
  const outgoing = new Subject<Datagram>();
  const sendAgain = (question: Datagram) =>
    merge(...sendingTimes.map((time) => timer(time))).pipe(
      tap(() => outgoing.next(question)),
      ignoreElements(),
    );
  const answers = network.udp({ host }, outgoing).pipe(
    mergeMap((event) => {
      if (event.kind === "data") {
        const answer = read(event.bytes);
        return answer === null ? EMPTY : of(answer);
      }
      const tooLate = timer(udpTimeout).pipe(map(() => null));
      return from(prepare(event.local)).pipe(switchMap((question) => merge(sendAgain(question), tooLate)));
    }),
  );
  return firstValueFrom(answers, { defaultValue: null }).catch(() => null);
}
