/*
 * Runs the leak test's probes through the tunnel and publishes a report that grows as they answer.
 * `run` ends the run before it and hands a fresh abort signal to `#test`, which gets the port,
 * reads hints and options, starts the probes together and then awaits them in a fixed order:
 * exits, address families, DNS, WebRTC. The order matters, because each step judges its addresses
 * by what the earlier ones put into the report. `publish` throws once the signal is aborted, which
 * keeps a run that was given up from writing over the state of the next.
 */
import { fromJson } from "@bufbuild/protobuf";
import { appLogger } from "../../../core/logger/logger.ts";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { Notifier } from "../../../core/state/notifier.ts";
import { notifierProvider } from "../../../core/state/provider.ts";
import { dnsHost } from "../../../core/utils/addresses/dns_host.ts";
import { RouteRuleSchema } from "../../../korvanecore/generated/config/route_rule_pb.ts";
import { runningOptionsProvider } from "../../connection/data/running_options.ts";
import { reconnectProvider } from "../../connection/notifier/reconnect.ts";
import { activeProfileProvider } from "../../profile/data/active_profile.ts";
import { ConfigOptions } from "../../settings/data/config_options.ts";
import type { LeakTestService } from "../data/leak_test_service.ts";
import { leakTestServiceProvider, proxyModeProvider } from "../data/leak_test_service_provider.ts";
import { readRegionHints } from "../data/region_hints_reader.ts";
import type { LocalSocks } from "../data/socks_udp.ts";
import { type ClassifiedAddress, classify, classifyResolver } from "../model/address_kind.ts";
import { IpGeo } from "../model/ip_geo.ts";
import { LeakTestReport } from "../model/leak_test_report.ts";
import { LeakTestState } from "../model/leak_test_state.ts";
import { RegionHints } from "../model/region_hints.ts";
import { RoutingRisk } from "../model/routing_risk.ts";

const logger = appLogger("LeakTestNotifier");

/** Each of the second DNS test's servers costs a request, and its service may name any number of them. */
const maxResolverLookups = 16;

/** Runs one leak test at a time and tells what it has found so far. */
export class LeakTestNotifier extends Notifier<LeakTestState> {
  #running: AbortController | undefined;
  /**
   * Not set back by `run` or `reset`, so it holds for as long as this notifier lives.
   */
  #hasReconnected = false;

  build(): LeakTestState {
    this.ref.onDispose(() => this.#running?.abort());
    return LeakTestState.idle;
  }

  reset(): void {
    this.#running?.abort();
    this.state = LeakTestState.idle;
  }

  async run(): Promise<void> {
    this.#running?.abort();
    this.#running = new AbortController();
    const { signal } = this.#running;
    try {
      await this.#test(signal);
    } catch (error) {
      // The state already belongs to `reset` or to a newer run. Any other error ends as a failed
      // run without a report, whose verdict is unknown.
      if (signal.aborted) return;
      logger.error("leak test failed", error);
      this.state = { portFailed: true, report: null, running: false };
    }
  }

  /** After every wait the run may be over; then it throws. */
  async #test(signal: AbortSignal) {
    const proxyMode = this.ref.read(proxyModeProvider);
    const service = this.ref.read(leakTestServiceProvider);
    const socks = proxyMode ? null : await this.#openPort(service, signal);
    // In proxy mode null is the normal value of `socks`; outside it null means that there is no
    // profile or that the port stayed closed.
    if (!proxyMode && !socks) {
      logger.warning("leak test: the app port did not open");
      this.state = { portFailed: true, report: null, running: false };
      return;
    }
    const region = this.ref.read(ConfigOptions.region);
    const hints = await readRegionHints(this.ref.read(platformProvider), region);
    signal.throwIfAborted();
    const { routing, remoteDns } = this.#readOptions();

    let report: LeakTestReport = {
      exit: [],
      real: null,
      dns: null,
      dnsError: false,
      webRtc: null,
      families: null,
      hints,
      proxyMode,
      routing,
    };
    const publish = (found: Partial<LeakTestReport>) => {
      signal.throwIfAborted();
      // Later steps read `report` again, so what one step publishes is what the next one judges
      // by.
      report = { ...report, ...found };
      this.state = { portFailed: false, report, running: true };
    };
    // Shows an empty report at once, in place of the result of an earlier run.
    publish({});
    logger.info(`leak test started, proxy mode: ${proxyMode}`);

    const probes = startProbes(service, socks, proxyMode ? null : remoteDns, signal);
    const countries = RegionHints.countries(hints);

    const exit = await probes.exit;
    publish({ exit });

    const [ipv4, ipv6, versions, real] = await Promise.all([probes.ipv4, probes.ipv6, probes.versions, probes.real]);
    // The IPv6 address is judged against IPv4 exits alone. `exit` may contain that very address,
    // and compared with itself it would pass for the proxy's.
    const ipv4Exits = ipv4 ? [ipv4] : exit.filter((address) => !IpGeo.isV6(address));
    const classified = ipv6 && { geo: ipv6, kind: classify(ipv6, { exits: ipv4Exits, countries, real }) };
    publish({ real, families: { ipv4, ipv6: classified, ...versions } });

    // Has to come before WebRTC: it may add exits that the DNS test saw, and `classifyPublic`
    // compares with those.
    publish(await findResolvers(service, report, await probes.dns, signal));

    const classifyPublic = async (ip: string | null): Promise<ClassifiedAddress | null> => {
      if (!ip) return null;
      // An address that is already located needs no further request.
      const known = [...report.exit, real].find((address) => address?.ip === ip);
      const geo = known ?? (await service.lookup(ip, signal));
      return { geo, kind: classify(geo, LeakTestReport.surroundings(report)) };
    };
    const [stun4, stun6] = await probes.stun;
    const [public4, public6] = await Promise.all([classifyPublic(stun4.answer), classifyPublic(stun6.answer)]);
    publish({ webRtc: { ipv4: public4, ipv6: public6, asked: stun4.asked } });

    const { ipv6Verdict, dnsVerdict, webRtcVerdict } = LeakTestReport;
    logger.info(
      `leak test done: ipv6 ${ipv6Verdict(report)}, dns ${dnsVerdict(report)}, webrtc ${webRtcVerdict(report)}`,
    );
    // The torrent check skips its polls until `running` is false here.
    this.state = { portFailed: false, report, running: false };
  }

  /** Of the tunnel itself: the stored options may have been refused, or not yet have reached it. */
  #readOptions() {
    const running = this.ref.read(runningOptionsProvider);
    // With null the routing verdict is unknown, while the DNS server is still taken from the
    // stored options.
    if (!running) return { routing: null, remoteDns: this.ref.read(ConfigOptions.remoteDnsAddress) };
    const { region, routeRule, remoteDnsAddress } = running;
    // Fields that the schema doesn't have are passed over; otherwise `fromJson` would throw and
    // end the whole test.
    const { rules } = fromJson(RouteRuleSchema, routeRule, { ignoreUnknownFields: true });
    return { routing: RoutingRisk.of(region, rules), remoteDns: remoteDnsAddress };
  }

  /** A core that was started before the port existed opens it with the present options. */
  async #openPort(service: LeakTestService, signal: AbortSignal): Promise<LocalSocks | null> {
    let port = await service.localProxy();
    signal.throwIfAborted();
    if (port) return port;
    const profile = await this.ref.read(activeProfileProvider.future);
    signal.throwIfAborted();
    if (!profile) return null;
    // Running without a report reads as pending while the port is being opened.
    this.state = { portFailed: false, report: null, running: true };
    // Once only: each time starts the test again, for ever if the port can't be opened.
    if (!this.#hasReconnected) {
      this.#hasReconnected = true;
      logger.info("leak test: the app port is closed, applying the options again");
      await this.ref.read(reconnectProvider)({ isForced: true });
    }
    // At most 40 waits of 500 ms, about 20 seconds. The abort doesn't cut a wait short, it is
    // noticed after it, hence the check behind the loop too.
    for (let i = 0; i < 40 && !port; i++) {
      signal.throwIfAborted();
      await new Promise((resolve) => setTimeout(resolve, 500));
      port = await service.localProxy();
    }
    signal.throwIfAborted();
    return port;
  }
}

export const leakTestNotifierProvider = notifierProvider(() => new LeakTestNotifier(), { disposeDelay: 0 });

/** All at once, so that one that takes long only delays those that build on it. */
function startProbes(
  service: LeakTestService,
  socks: LocalSocks | null,
  remoteDns: string | null,
  signal: AbortSignal,
) {
  // Lets one DNS test fail without taking the other's answer along. Errors that come from giving
  // up the run aren't logged.
  const orNull = async <T>(test: string, answer: Promise<T>) => {
    try {
      return await answer;
    } catch (error) {
      if (!signal.aborted) logger.warning(`leak test: ${test} failed`, error);
      return null;
    }
  };
  // These two promises serve both `findExit` and the families step, so each address is asked for
  // once.
  const ipv4 = service.exitAddressOf("IPv4", signal);
  const ipv6 = service.exitAddressOf("IPv6", signal);
  const findExit = async () => {
    const found = (await Promise.all([ipv4, ipv6])).filter((address) => address !== null);
    if (found.length > 0) return found;
    // Asked only when neither family gave an address; if this finds none either, the list is empty
    // and the address verdict becomes unknown.
    const address = await service.exitAddress(signal);
    return address ? [address] : [];
  };
  // The order of the `dns` entries is the one `findResolvers` takes apart. A null `remoteDns`, as
  // in proxy mode, makes the last two null.
  return {
    ipv4,
    ipv6,
    exit: findExit(),
    versions: service.ipVersions(signal),
    real: service.realAddress(signal),
    dns: Promise.all([
      orNull("dns test", service.dnsServers(signal, socks)),
      orNull("second dns test", service.ipLeakDnsServers(signal, socks)),
      remoteDns === null ? null : service.dnsServer(remoteDns, signal),
      remoteDns !== null && dnsHost(remoteDns) ? remoteDns : null,
    ]),
    stun: Promise.all([service.stun.publicAddress(4, socks), service.stun.publicAddress(6, socks)]),
  };
}

type DnsAnswers = Awaited<ReturnType<typeof startProbes>["dns"]>;

/** Who looked up the names of both DNS tests, and which further exits these show. */
async function findResolvers(
  service: LeakTestService,
  report: LeakTestReport,
  [first, second, configured, configuredAddress]: DnsAnswers,
  signal: AbortSignal,
): Promise<Partial<LeakTestReport>> {
  // A single missing answer is fine, the other test then stands alone. Here `dns` stays null and
  // `dnsError` makes the verdict unknown instead of pending.
  if (!first && !second) return { dnsError: true };
  const known = first?.servers ?? [];
  // Servers that both tests name are kept from the first, which already located them, so the limit
  // below is spent on new ones.
  const others = (second ?? []).filter((ip) => !known.some((server) => server.ip === ip));
  const lookedUp = await Promise.all(others.slice(0, maxResolverLookups).map((ip) => service.lookup(ip, signal)));
  // Added before the resolvers are classified, so that one in the network of such an exit is
  // judged with that exit known.
  const exit = withFurtherExits(report, first?.seen ?? []);
  const around = LeakTestReport.surroundings({ ...report, exit });
  const resolvers = [...known, ...lookedUp].map((geo) => ({ geo, kind: classifyResolver(geo, around, configured) }));
  return { exit, dns: { resolvers, configured, configuredAddress } };
}

/** An address that the DNS test saw may be the user's own, and only the known own address can rule that out. */
function withFurtherExits({ exit, real }: LeakTestReport, seen: readonly IpGeo[]): readonly IpGeo[] {
  if (!real) return exit;
  const all = [...exit, ...seen.filter((address) => !IpGeo.sameNetwork(real, address))];
  // Keeps the first entry of each address: of A, B, A the last is found at index 0 instead of 2
  // and drops out.
  return all.filter(({ ip }, i) => all.findIndex((address) => address.ip === ip) === i);
}
