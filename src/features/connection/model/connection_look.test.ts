/*
 * Checks what the connect button and the line about the chain's hop tell of a tunnel that is up.
 * Delays and a hop status go into a group list, from which the proxy card derives the hop's step;
 * ConnectionHealth joins the two, and its result is turned into the English texts compared here.
 */
import { create } from "@bufbuild/protobuf";
import { expect, test } from "vitest";
import { english } from "../../../core/localization/translations.ts";
import { asyncData } from "../../../core/state/async_value.ts";
import {
  OutboundGroupListSchema,
  OutboundInfoSchema,
  Status,
} from "../../../korvanecore/generated/kcore/outbounds_pb.ts";
import { ActiveProxyCardData } from "../../proxy/model/active_proxy_card_data.ts";
import { ConnectionHealth } from "./connection_health.ts";
import { connectionLook, hopLine } from "./connection_look.ts";
import { Connected, NoAvailableProxies } from "./connection_status.ts";

/**
 * A delay that counts as failed. Zero would not do, since it means that no result is there yet and
 * gives "pending".
 */
const dead = 65_000;

test.each([
  ["connected", "Connected", "Extra security: Connected", 80, Status.READY, 95],
  ["waiting", "Extra security is connecting…", "Extra security: Connecting…", 80, Status.CONNECTING, 0],
  ["broken", "Extra security couldn’t connect", "Extra security: Couldn’t connect", 80, Status.FAILED, 0],
  [
    "broken",
    "Extra security couldn’t connect",
    "Extra security: Connected, but it doesn’t answer",
    80,
    Status.READY,
    dead,
  ],
  [
    "broken",
    "Selected proxy isn’t responding",
    "Extra security: Waits for the selected proxy to respond",
    dead,
    Status.READY,
    95,
  ],
])("a tunnel that is up looks %s: %s", (look, statusLine, line, proxyDelay, hopStatus, hopDelay) => {
  const list = create(OutboundGroupListSchema, {
    items: [{ tag: "select", items: [{ tag: "proxy", urlTestDelay: proxyDelay }] }],
    chainHop: create(OutboundInfoSchema, { status: hopStatus, urlTestDelay: hopDelay }),
  });
  // The hop's step has to come from the card, as in the app: without it, `from` assumes
  // "connecting" and no row could end as connected or broken by its hop.
  const card = ActiveProxyCardData.from(list, "extraSecurity", "warp");
  const health = ConnectionHealth.from(new Connected(), list, "extraSecurity", card?.hopStep);
  expect(connectionLook(asyncData(new Connected()), health, english)).toMatchObject({ look, statusLine });
  expect(hopLine(health, english)).toBe(line);
});

// Health may be null here, because this status decides the look before health is consulted.
test("a tunnel without a proxy that answers looks broken", () => {
  const { look } = connectionLook(asyncData(new NoAvailableProxies()), null, english);
  expect(look).toBe("broken");
});
