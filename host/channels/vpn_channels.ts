import { defer, switchMap } from "rxjs";
import type { VpnService } from "../core/vpn_service.ts";
import type { ChannelHandlers } from "./channel.ts";

/** Passes the calls on to the VPN service, which is loaded at its first use. */
export const vpnChannel = (service: () => Promise<VpnService>): ChannelHandlers<"com.korvane.app/method"> => ({
  setup: async (core) => (await service()).setUp(core),
  get_grpc_server_public_key: async () => (await service()).serverCertificate(),
  start: async (core) => (await service()).start(core),
  stop: async () => (await service()).stop(),
});

export const vpnStatusEvents = (service: () => Promise<VpnService>) =>
  defer(service).pipe(switchMap(({ status }) => status));

export const vpnAlertEvents = (service: () => Promise<VpnService>) =>
  defer(service).pipe(switchMap(({ alerts }) => alerts));
