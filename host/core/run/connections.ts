/*
 * Keeps an invented list of connections that moves on with each call of passSecond. A second
 * either drops the oldest connection or opens some of the fixed visits that aren't open yet; then
 * the current traffic is shared out and added to the totals of each connection. A visit whose
 * connection was closed can come back in a later second, under a new id.
 */
import { randomInt, randomUUID } from "node:crypto";
import { create, type MessageInitShape } from "@bufbuild/protobuf";
import {
  type Connection,
  type ConnectionListSchema,
  ConnectionSchema,
} from "../../../src/korvanecore/generated/kcore/connections_pb.ts";
import type { Traffic } from "./traffic.ts";

/**
 * Each destination must occur only once, because #missing recognizes open visits by it. The length
 * of this list is thus also the limit of open connections.
 */
const visits: readonly MessageInitShape<typeof ConnectionSchema>[] = [
  { host: "www.example.com", destination: "192.0.2.10:443", protocol: "tls", rule: "domain_suffix=example.com" },
  { host: "news.example.org", destination: "192.0.2.21:443", protocol: "tls", rule: "domain_suffix=example.org" },
  { host: "video.example.net", destination: "192.0.2.32:443", protocol: "quic", rule: "protocol=quic", network: "udp" },
  { host: "api.example.com", destination: "[2001:db8::15]:443", protocol: "tls", rule: "domain_suffix=example.com" },
  { destination: "192.0.2.77:5222", process: "com.example.messenger", rule: "ip_cidr=192.0.2.64/26" },
  { host: "images.example.org", destination: "192.0.2.22:443", protocol: "tls" },
  { host: "updates.example.com", destination: "192.0.2.11:80", protocol: "http", rule: "domain_suffix=example.com" },
  { host: "mail.example.net", destination: "192.0.2.35:993", process: "com.example.mail", rule: "port=993" },
  { host: "music.example.net", destination: "192.0.2.36:443", protocol: "tls", rule: "domain_suffix=example.net" },
  { host: "weather.example.org", destination: "192.0.2.23:443", protocol: "tls", rule: "domain_suffix=example.org" },
];

/** Connections that come and go as if apps used the tunnel. */
export class Connections {
  #open: Connection[] = [];
  #seconds = 0;

  get count() {
    return this.#open.length;
  }

  passSecond(traffic: Traffic, chain: readonly string[]) {
    this.#seconds += 1;
    // With ten visits and nothing closed by hand, the count runs 4, 8, 7, 10, 10, 9: up to four
    // join in a second, and every third second the oldest leaves.
    if (this.#seconds % 3 === 0) this.#open.shift();
    else
      this.#open.push(
        ...this.#missing()
          .slice(0, 4)
          .map((visit) => connect(visit, chain)),
      );
    // Doubled before each use, so the connections get a half, a quarter, an eighth and so on: of
    // 800 bytes they take 400, 200 and 100. The sum stays within the traffic, and as bigint
    // division rounds down, late ones may get 0.
    let share = 1n;
    for (const connection of this.#open) {
      share *= 2n;
      connection.uploadSpeed = traffic.uplink / share;
      connection.downloadSpeed = traffic.downlink / share;
      connection.upload += connection.uploadSpeed;
      connection.download += connection.downloadSpeed;
    }
  }

  list(traffic: Traffic, findProcess: boolean): MessageInitShape<typeof ConnectionListSchema> {
    // Without findProcess the entries are copied before their process is blanked, so the kept
    // connections still have it for a later call.
    return {
      connections: findProcess ? this.#open : this.#open.map((connection) => ({ ...connection, process: "" })),
      uploadTotal: traffic.uplinkTotal,
      downloadTotal: traffic.downlinkTotal,
      findProcess,
    };
  }

  /** Tells whether there was such a connection. */
  close(id: string) {
    const before = this.count;
    this.#open = this.#open.filter((connection) => connection.id !== id);
    return this.count < before;
  }

  closeAll() {
    this.#open = [];
  }

  #missing() {
    return visits.filter(({ destination }) => !this.#open.some((connection) => connection.destination === destination));
  }
}

function connect(visit: (typeof visits)[number], chain: readonly string[]) {
  // The order counts: a visit overrides the network and process above it, as the quic one does
  // with "udp", but not the fields below it.
  return create(ConnectionSchema, {
    network: "tcp",
    process: "com.example.browser",
    ...visit,
    id: randomUUID(),
    inbound: "tun-in",
    inboundType: "tun",
    source: `172.19.0.1:${randomInt(32_768, 61_000)}`,
    chain: [...chain],
    startedAt: BigInt(Date.now()),
  });
}
