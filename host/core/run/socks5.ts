import { createSocket, type Socket as UdpSocket } from "node:dgram";
import { once } from "node:events";
import { connect, isIPv6, type Socket } from "node:net";
import { pipeline } from "node:stream";
import { udpStandInFor } from "../../outside/udp_services.ts";

/** The user of every local proxy that asks for a password. */
export const proxyUser = "korvane";

const replies = {
  succeeded: 0,
  failed: 1,
  ENETUNREACH: 3,
  EHOSTUNREACH: 4,
  ENOTFOUND: 4,
  ECONNREFUSED: 5,
  unknownCommand: 7,
  unknownAddress: 8,
};

/** Serves one SOCKS5 client, straight to the network: TCP connections and UDP associations. */
export async function serveSocks5(client: Socket, secret: string) {
  const [, methodCount = 0] = await readBytes(client, 2);
  const method = secret === "" ? 0 : 2;
  if (!(await readBytes(client, methodCount)).includes(method)) return refuse(client, [5, 0xff]);
  client.write(Buffer.from([5, method]));
  if (secret !== "" && !(await signIn(client, secret))) return refuse(client, [1, 1]);
  const [, command] = await readBytes(client, 3);
  const target = await readAddress(client);
  if (!target) return refuse(client, reply("unknownAddress"));
  if (command === 1) return connectTo(target, client);
  if (command === 3) return associate(target, client);
  refuse(client, reply("unknownCommand"));
}

async function signIn(client: Socket, secret: string) {
  const [, nameLength = 0] = await readBytes(client, 2);
  const name = await readBytes(client, nameLength);
  const [passwordLength = 0] = await readBytes(client, 1);
  const password = await readBytes(client, passwordLength);
  const accepted = name.toString() === proxyUser && password.toString() === secret;
  if (accepted) client.write(Buffer.from([1, 0]));
  return accepted;
}

async function connectTo({ host, port }: Address, client: Socket) {
  const remote = connect({ host, port, allowHalfOpen: true });
  client.once("close", () => remote.destroy());
  try {
    await once(remote, "connect");
  } catch (error) {
    const { code = "" } = error as NodeJS.ErrnoException;
    return refuse(client, reply(code in replies ? (code as keyof typeof replies) : "failed"));
  }
  client.allowHalfOpen = true; // the remote side may still answer
  client.write(Buffer.from(reply("succeeded")));
  const ignore = () => {};
  pipeline(client, remote, ignore);
  pipeline(remote, client, ignore);
}

/** Relays datagrams for as long as the client keeps its connection open. */
async function associate(expected: Address, client: Socket) {
  const relay = createSocket("udp4");
  relay.on("error", () => {}); // an answer too long to pass on
  const remotes = new Map<string, Promise<UdpSocket>>();
  client.once("close", () => {
    relay.close();
    for (const remote of remotes.values()) remote.then((socket) => socket.close()).catch(() => {});
  });
  relay.on("message", async (datagram, sender) => {
    if (expected.port !== 0 && sender.port !== expected.port) return;
    const target = parseAddress(datagram.subarray(3));
    if (!target || datagram[2] !== 0) return; // fragments are not put together
    // One socket per target: it lets nobody else answer, and replies carry the address as the client wrote it.
    const header = datagram.subarray(0, 3 + target.size);
    const key = header.toString("hex");
    const remote =
      remotes.get(key) ??
      dial(target, (answer) => relay.send(Buffer.concat([header, answer]), sender.port, sender.address));
    remotes.set(key, remote);
    await remote.then((socket) => socket.send(datagram.subarray(header.length))).catch(() => remotes.delete(key));
  });
  relay.bind(0, "127.0.0.1");
  await once(relay, "listening");
  client.write(Buffer.from(reply("succeeded", relay.address().port)));
  client.resume(); // or its end would go unnoticed
}

async function dial(target: Address, receive: (answer: Buffer) => void) {
  const { host, port } = (await udpStandInFor(target.host, "proxy")) ?? target;
  const socket = createSocket(isIPv6(host) ? "udp6" : "udp4");
  socket.on("message", receive);
  socket.on("error", () => {}); // a closed port at the other side; the client sees no answer
  try {
    socket.connect(port, host);
    await once(socket, "connect");
    return socket;
  } catch (error) {
    socket.close();
    throw error;
  }
}

interface Address {
  readonly host: string;
  readonly port: number;
  /** In bytes, with type and port. */
  readonly size: number;
}

async function readAddress(client: Socket) {
  const head = await readBytes(client, 2);
  const size = addressSize(head);
  return size && parseAddress(Buffer.concat([head, await readBytes(client, size - head.length)]));
}

/** The size of an address that begins with these two bytes, none for an unknown type. */
function addressSize([type, first = 0]: Buffer) {
  const length = type === 1 ? 4 : type === 3 ? 1 + first : type === 4 ? 16 : undefined;
  return length && 1 + length + 2;
}

function parseAddress(bytes: Buffer): Address | undefined {
  const size = addressSize(bytes);
  if (!size || bytes.length < size) return undefined;
  const address = bytes.subarray(1, size - 2);
  const port = bytes.readUInt16BE(size - 2);
  if (bytes[0] === 1) return { host: address.join("."), port, size };
  if (bytes[0] === 3) return { host: address.toString("latin1", 1), port, size };
  return { host: address.toString("hex").replace(/.{4}(?!$)/g, "$&:"), port, size };
}

function reply(code: keyof typeof replies, port = 0) {
  return [5, replies[code], 0, 1, 127, 0, 0, 1, port >> 8, port & 0xff];
}

function refuse(client: Socket, answer: readonly number[]) {
  client.end(Buffer.from(answer));
  client.resume(); // or its end would go unnoticed
}

/** Waits for that many bytes; for ever when the client leaves before. */
export async function readBytes(socket: Socket, size: number): Promise<Buffer> {
  const parts: Buffer[] = [];
  for (let missing = size; missing > 0; ) {
    // Bytes left in the socket would report themselves again and again, and nothing else would get a turn.
    const part: Buffer | null = socket.read(Math.min(missing, socket.readableLength));
    if (part) parts.push(part);
    else await once(socket, "readable");
    missing -= part?.length ?? 0;
  }
  return Buffer.concat(parts);
}
