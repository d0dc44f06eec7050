import { X509Certificate } from "node:crypto";
import { createSecureServer, type Http2SecureServer, type ServerHttp2Session } from "node:http2";
import type { TLSSocket } from "node:tls";
import type { Interceptor, ServiceImpl } from "@connectrpc/connect";
import { connectNodeAdapter } from "@connectrpc/connect-node";
import { PlatformError } from "../../src/core/platform/platform_error.ts";
import { Hello } from "../../src/korvanecore/generated/hello/hello_pb.ts";
import { Core } from "../../src/korvanecore/generated/kcore/core_pb.ts";
import type { Scenarios } from "./scenarios.ts";
import type { ServerCertificate } from "./server_certificate.ts";

/** How long the running calls may take to end before their connections are cut. */
const closingTime = 1000;

interface CoreServerOptions {
  readonly port: number;
  readonly identity: ServerCertificate;
  /** The only client that is let in, PEM. */
  readonly clientCertificate: string;
  /** What is missing here answers UNIMPLEMENTED. */
  readonly calls: Partial<ServiceImpl<typeof Core>>;
  readonly scenarios: Scenarios;
}

/** The RPC server of one core. */
export class CoreServer {
  readonly #server: Http2SecureServer;
  readonly #sessions = new Set<ServerHttp2Session>();
  readonly #closing = new AbortController();

  private constructor(options: CoreServerOptions) {
    const handler = connectNodeAdapter({
      connect: false,
      grpcWeb: false,
      shutdownSignal: this.#closing.signal,
      interceptors: [cutStreams(options.scenarios)],
      routes: (router) => {
        router.service(Core, options.calls);
        router.service(Hello, { greet: () => ({}) });
      },
    });
    this.#server = createSecureServer(
      {
        cert: options.identity.certificate,
        key: options.identity.key,
        requestCert: true,
        rejectUnauthorized: false, // it would look at the dates, and the clock may be wrong
      },
      handler,
    );
    const client = new X509Certificate(options.clientCertificate).fingerprint256;
    this.#server.on("session", (session) => {
      const socket = session.socket as TLSSocket;
      if (socket.getPeerX509Certificate()?.fingerprint256 !== client) return session.destroy();
      this.#sessions.add(session);
      session.on("close", () => this.#sessions.delete(session));
    });
  }

  /** Fails with the code "port_in_use" when the port is taken. */
  static async open(options: CoreServerOptions) {
    const core = new CoreServer(options);
    await new Promise<void>((resolve, reject) => {
      core.#server.once("error", (error: NodeJS.ErrnoException) =>
        reject(
          error.code === "EADDRINUSE" || error.code === "EACCES"
            ? new PlatformError("port_in_use", `port ${options.port} could not be bound`)
            : error,
        ),
      );
      core.#server.listen(options.port, "127.0.0.1", resolve);
    });
    return core;
  }

  /** Lets running calls answer and ends the streams without an error; the port is closed when this completes. */
  async close() {
    const closed = new Promise<void>((resolve) => this.#server.close(() => resolve()));
    this.#closing.abort();
    for (const session of this.#sessions) session.close();
    const timer = setTimeout(() => {
      for (const session of this.#sessions) session.destroy();
    }, closingTime);
    await closed;
    clearTimeout(timer);
  }
}

/** The scenario "streams-cut": every stream ends after its first message. */
function cutStreams(scenarios: Scenarios): Interceptor {
  return (next) => async (request) => {
    const response = await next(request);
    if (!response.stream || !scenarios.has("streams-cut")) return response;
    return { ...response, message: firstOf(response.message) };
  };
}

async function* firstOf<T>(messages: AsyncIterable<T>) {
  for await (const message of messages) {
    yield message;
    return;
  }
}
