/*
 * Builds the handlers by which the front core answers the app: downloads, the LAN address, crash
 * lists, the log stream and closing. They share the directories, settings and scenarios of one
 * context, and the scenarios can make the LAN call fail, hang or give a loopback address. Expected
 * trouble, such as a link that can't be opened or a folder that can't be read, becomes part of an
 * answer instead of an exception.
 */
import { readdir } from "node:fs/promises";
import { networkInterfaces } from "node:os";
import { join } from "node:path";
import { Code, ConnectError, type ServiceImpl } from "@connectrpc/connect";
import type { Core } from "../../src/korvanecore/generated/kcore/core_pb.ts";
import { FetchUrlError } from "../../src/korvanecore/generated/kcore/fetch_pb.ts";
import type { CoreContext } from "./core_context.ts";
import type { CoreLog } from "./core_log.ts";
import { fetchUrl } from "./fetch_url.ts";
import { hasLockPrefix, type TextLock } from "./locked_text.ts";
import { streamOf } from "./observable_stream.ts";

interface FrontCallsOptions {
  readonly context: CoreContext;
  readonly log: CoreLog;
  readonly lock: TextLock;
  /** Where the code host keeps raw files. */
  readonly rawFiles: string;
  close(): void;
}

/** What the front core does for the app while it is open. */
export function frontCalls({
  context: { directories, scenarios, settings },
  log,
  lock,
  rawFiles,
  close,
}: FrontCallsOptions): Partial<ServiceImpl<typeof Core>> {
  return {
    fetchUrl(request, { signal }) {
      // No password is given, so links locked in the mode "open" end in the error below.
      const address = hasLockPrefix(request.url) ? lock.open(request.url)?.content : request.url;
      if (!address) return { error: FetchUrlError.OTHER, errorDetail: "the encrypted link could not be opened" };
      const viaProxy = request.githubProxy && address.startsWith(rawFiles);
      return fetchUrl(request, viaProxy ? `${request.githubProxy.replace(/\/*$/, "/")}${address}` : address, signal);
    },

    async getLANIP(_, { signal }) {
      if (scenarios.has("lan-fails")) throw new ConnectError("the network interfaces can't be read", Code.Internal);
      // Only the caller's abort settles this promise, so the call hangs until then.
      if (scenarios.has("lan-silent")) await new Promise((resolve) => signal.addEventListener("abort", resolve));
      return { ip: scenarios.has("lan-loopback") ? "127.0.0.1" : localAddress() };
    },

    async listCrashReports() {
      const folders = ["crash_reports", "oom_reports", "unclean_exits"];
      // The results keep the order of `folders`, whichever is read first.
      const reports = await Promise.all(folders.map((source) => crashReports(directories.workingDir, source)));
      return { reports: reports.flat() };
    },

    watchLogs(_, { signal }) {
      return streamOf(
        log.watch(() => settings.current),
        signal,
      );
    },

    close() {
      // This is the `close` from the options: a method's name is not in scope in its own body, so
      // nothing recurses.
      close();
      return {};
    },
  };
}

function localAddress() {
  const addresses = Object.values(networkInterfaces()).flatMap((list = []) => list);
  const isPrivate = /^(?:10\.|192\.168\.|172\.(?:1[6-9]|2\d|3[01])\.|f[cd]..:)/;
  return addresses.find(({ address }) => isPrivate.test(address))?.address ?? "";
}

/** The core names the folder of a crash by its time, such as 2025-01-02T03-04-05. */
async function crashReports(workingDir: string, source: string) {
  // A folder that is missing or unreadable counts as one without crashes.
  const entries = await readdir(join(workingDir, source), { withFileTypes: true }).catch(() => []);
  return entries
    .filter((entry) => entry.isDirectory())
    .map(({ name }) => {
      // Without a match all parts are undefined, and `crashedAt` stays blank.
      const [, day, hour, minute, second] = /^(\d{4}-\d\d-\d\d).(\d\d)-(\d\d)-(\d\d)/.exec(name) ?? [];
      return { name, crashedAt: day ? `${day}T${hour}:${minute}:${second}Z` : "", source, isCrash: true };
    });
}
