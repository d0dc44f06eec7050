/*
 * Answers STUN and DNS datagrams on this machine in place of certain addresses. udpStandInFor
 * opens a socket for an address and a way when first asked, and hands each datagram to the answer
 * chosen for that address; null means silence. The scenarios are read for each datagram, so they
 * can be switched while sockets are open. Names from DNS questions are noted for the leak test's
 * services to report.
 */
import { createSocket, type Socket } from "node:dgram";
import { once } from "node:events";
import { isIPv6 } from "node:net";
import type { Endpoint } from "../../src/core/platform/network.ts";
import { leakScenarios, noteLookup, seenAddress, type Way } from "./leak_test_services.ts";

type Answer = (question: Buffer, way: Way, family: 4 | 6) => Buffer | null;

const magicCookie = Buffer.from([0x21, 0x12, 0xa4, 0x42]);

/** STUN: tells from which address it is asked, with XOR as the protocol wants it. */
const tellAddress: Answer = (question, way, family) => {
  const isLeaking = way === "device" || leakScenarios.has("webrtc-leak");
  const place = leakScenarios.has("stun-silent") ? null : seenAddress(isLeaking ? "device" : way, family);
  // A STUN header has 20 bytes, and type 1 is a binding request.
  if (!place || question.length < 20 || question.readUInt16BE(0) !== 1) return null;
  const id = question.subarray(8, 20);
  const key = Buffer.concat([magicCookie, id]);
  const address = bytesOf(place.ip).map((byte, i) => byte ^ (key[i] ?? 0));
  const attribute = Buffer.from([0, 0x20, 0, 4 + address.length, 0, family === 4 ? 1 : 2, 0, 0, ...address]);
  return Buffer.concat([Buffer.from([1, 1, 0, attribute.length]), key, attribute]);
};

/** DNS: who asks wants no more than that the name is looked up. */
const answerName: Answer = (question, way) => {
  const labels: string[] = [];
  // Names follow the 12 bytes of the header, each label after its length, up to a zero. For
  // dns.google the position goes from 12 to 16 to 23, where it stops.
  for (let at = 12; question[at]; at += 1 + question.readUInt8(at)) {
    labels.push(question.toString("latin1", at + 1, at + 1 + question.readUInt8(at)));
  }
  noteLookup(labels.join("."), way, "query");
  const reply = Buffer.from(question);
  // Marks the copy as a response. It still holds the question and gains no address.
  reply[2] = 0x81;
  return reply;
};

const addresses: Readonly<Record<string, Answer | undefined>> = {
  "192.0.2.19": tellAddress,
  "192.0.2.34": tellAddress,
  "2001:4860:4864:5:8000::1": tellAddress,
  "2606:4700:49::": tellAddress,
  "8.8.8.8": answerName,
};

const names: Readonly<Record<string, Readonly<Record<4 | 6, string>> | undefined>> = {
  "stun.l.google.com": { 4: "192.0.2.19", 6: "2001:4860:4864:5:8000::1" },
  "stun.cloudflare.com": { 4: "192.0.2.34", 6: "2606:4700:49::" },
};

/** The address of a host that has a stand-in. */
export const addressOfStandIn = (host: string, family: 4 | 6) => names[host]?.[family];

const open = new Map<string, Promise<Endpoint>>();

/** Where datagrams to the address go instead; none for the real internet. */
export function udpStandInFor(host: string, way: Way): Promise<Endpoint> | undefined {
  // URL writes an IPv6 address in its short form, the one that the keys of addresses must have:
  // "2606:4700:49:0:0:0:0:0" becomes "2606:4700:49::".
  const address = isIPv6(host) ? new URL(`http://[${host}]`).hostname.slice(1, -1) : host;
  const answer = addresses[address];
  if (!answer) return undefined;
  const key = `${address} ${way}`;
  // The map holds the promise, so two callers at once share one socket. The family comes from the
  // address asked for, as the socket itself is IPv4.
  const endpoint = open.get(key) ?? listen((question) => answer(question, way, isIPv6(address) ? 6 : 4));
  open.set(key, endpoint);
  return endpoint;
}

async function listen(answer: (question: Buffer) => Buffer | null): Promise<Endpoint> {
  const socket: Socket = createSocket("udp4").unref();
  socket.on("message", (question, { port, address }) => {
    const reply = answer(question);
    if (reply) socket.send(reply, port, address);
  });
  socket.bind(0, "127.0.0.1");
  // Port 0 lets the system choose, and the choice is known only once the socket listens.
  await once(socket, "listening");
  return { host: "127.0.0.1", port: socket.address().port };
}

function bytesOf(ip: string): number[] {
  if (!isIPv6(ip)) return ip.split(".").map(Number);
  const [head = "", tail = ""] = ip.split("::");
  const groups = (part: string) => part.split(":").filter(Boolean);
  // Fills what "::" leaves out: 2001:db8:80::1 has three groups before it and one after, so four
  // zeros.
  const zeros = Array(8 - groups(head).length - groups(tail).length).fill("0");
  return [...groups(head), ...zeros, ...groups(tail)].flatMap((group) => {
    const number = Number.parseInt(group, 16);
    return [number >> 8, number & 0xff];
  });
}
