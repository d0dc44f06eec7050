import type { Connection } from "../../../korvanecore/generated/kcore/connections_pb.ts";
import { visibleTag } from "../../../singbox/model/outbound_tags.ts";

/** Whether the connection has to do with what the user looks for. */
export function connectionMatches(connection: Connection, query: string): boolean {
  const { host, destination, process, rule, protocol, chain } = connection;
  const wanted = query.trim().toLowerCase();
  return [host, destination, process, rule, protocol, ...chain].some((text) => text.toLowerCase().includes(wanted));
}

/** The last part of a path; the name of a package as it is. */
export const programName = (process: string): string => process.split(/[/\\]/).findLast(Boolean) ?? process;

export const displayTag = (tag: string): string => visibleTag(tag).trim();

/** The outbounds of a chain that have a name for the user. */
export const displayChain = (chain: readonly string[]): string[] => chain.map(displayTag).filter(Boolean);
