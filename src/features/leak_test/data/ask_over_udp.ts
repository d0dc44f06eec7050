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
import { isSameIp } from "../../../core/utils/addresses/ip_bytes.ts";

/** For everything that a question over UDP has to wait for. */
export const udpTimeout = 4000;

/** Datagrams get lost, so the question goes out again and again. */
const sendingTimes = [0, 500, 1500, 3500];

interface Question<T> {
  /** The device's address from which it is asked. */
  readonly from: string;
  /** The question and where it goes, once it is known from which port. */
  readonly prepare: (local: Endpoint) => Promise<Datagram>;
  /** Null for a datagram that is no answer. */
  readonly read: (bytes: Uint8Array) => T | null;
  /** For a relay, which passes on what anybody sends: whether this comes from who was to answer. */
  readonly isGenuine?: (bytes: Uint8Array) => boolean;
}

export interface UdpResult<T> {
  /** False when the question could not be sent; a missing answer then says nothing about the network. */
  readonly asked: boolean;
  /** Null when none came in time. */
  readonly answer: T | null;
}

export const notAsked: UdpResult<never> = { asked: false, answer: null };

/**
 * Anybody may send a datagram, so an answer from elsewhere counts only if none comes from the address and port that were
 * asked: that is better than taking it for silence. Never fails.
 */
export async function askOverUdp<T>(
  network: Network,
  { from: host, prepare, read, isGenuine = () => true }: Question<T>,
): Promise<UdpResult<T>> {
  const outgoing = new Subject<Datagram>();
  let server: Endpoint | undefined;
  let doubtful: T | null = null;
  const ask = (question: Datagram) => {
    server = question.remote;
    const sending = merge(...sendingTimes.map((time) => timer(time))).pipe(
      tap(() => outgoing.next(question)),
      ignoreElements(),
    );
    return merge(sending, timer(udpTimeout).pipe(map(() => null)));
  };
  const results = network.udp({ host }, outgoing).pipe(
    mergeMap((event) => {
      if (event.kind === "open") return from(prepare(event.local)).pipe(switchMap(ask));
      const { remote, bytes } = event;
      const answer = read(bytes);
      const isFromServer = server?.port === remote.port && isSameIp(server.host, remote.host);
      if (answer !== null && isFromServer && isGenuine(bytes)) return of(answer);
      doubtful ??= answer;
      return EMPTY;
    }),
    map((answer) => ({ asked: true, answer })),
  );
  const { asked, answer } = await firstValueFrom(results).catch(() => notAsked);
  return { asked, answer: answer ?? doubtful };
}
