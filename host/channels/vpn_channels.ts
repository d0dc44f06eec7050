import { defer, switchMap } from "rxjs";
import type { VpnService } from "../core/vpn_service.ts";
import type { Channel } from "./channel.ts";

/** Starts and stops the cores, and reports on the VPN service. */
export const vpnChannels = (service: () => Promise<VpnService>): readonly Channel[] => [
  { name: "com.korvane.app/method", invoke: async (method, args) => (await service()).invoke(method, args) },
  { name: "com.korvane.app/service.status", events: defer(service).pipe(switchMap(({ status }) => status)) },
  { name: "com.korvane.app/service.alerts", events: defer(service).pipe(switchMap(({ alerts }) => alerts)) },
];
