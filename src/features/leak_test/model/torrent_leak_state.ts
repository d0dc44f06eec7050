import { type ClassifiedAddress, verdictOfKind } from "./address_kind.ts";
import { LeakVerdict } from "./leak_verdict.ts";

export interface TorrentPeer {
  readonly address: ClassifiedAddress;
  readonly port: number;
}

export interface TorrentLeakState {
  /** Names the torrent of this check; null before the first. */
  readonly hash: string | null;
  /** What the user's torrent client announced. */
  readonly peers: readonly TorrentPeer[];
  /** The tracker did not answer the last time. */
  readonly failed: boolean;
}

export const TorrentLeakState = {
  idle: { hash: null, peers: [], failed: false } satisfies TorrentLeakState,
  verdict: ({ peers }: TorrentLeakState): LeakVerdict =>
    peers.length === 0 ? "pending" : LeakVerdict.worst(peers.map(({ address }) => verdictOfKind[address.kind])),
};

/** The torrent check is the user's choice, so it counts once it has found something. */
export const withTorrent = (verdict: LeakVerdict, torrent: TorrentLeakState): LeakVerdict =>
  torrent.peers.length === 0 ? verdict : LeakVerdict.worst([verdict, TorrentLeakState.verdict(torrent)]);
