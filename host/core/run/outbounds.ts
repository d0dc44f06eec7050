import { create, type MessageInitShape } from "@bufbuild/protobuf";
import { Subject } from "rxjs";
import {
  type OutboundGroupListSchema,
  type OutboundInfo,
  OutboundInfoSchema,
} from "../../../src/korvanecore/generated/kcore/outbounds_pb.ts";
import { type InventedFacts, inventedFacts } from "./invented_facts.ts";
import type { ProfileProxy } from "./profile_proxies.ts";

export interface RunProxy {
  readonly profile: ProfileProxy;
  readonly facts: InventedFacts;
  /** Changed by `Outbounds` alone, which tells the lists. */
  readonly info: OutboundInfo;
  /** Shown in place of what is true. */
  readonly pose?: Partial<OutboundInfo>;
}

interface Group {
  readonly tag: string;
  readonly type: string;
  readonly members: readonly string[];
  /** Groups without it take the fastest by themselves. */
  selected?: string;
}

interface LoadOptions {
  ruleGroups?: readonly Pick<Group, "tag" | "selected">[];
  /** The group that picks the proxy while the user hasn't. */
  goal?: (typeof autoGroups)[number];
  /** What was selected before, by the groups' tags; it holds where it is still there. */
  selected?: Selection;
  /** Whether a test is to find those that stay awake. */
  picking?: boolean;
}

/** The tags of selected members by those of their groups. */
export type Selection = Readonly<Record<string, string>>;

/** The groups that pick a proxy by themselves. */
export const autoGroups = ["lowest", "balance"] as const;

/** The delay of a test that got no answer. */
export const noAnswer = 65_535;

export const answers = ({ urlTestDelay }: OutboundInfo) => urlTestDelay > 0 && urlTestDelay < 65_000;

const typeNames: Record<string, string> = {
  vless: "VLESS",
  vmess: "VMess",
  tuic: "TUIC",
  http: "HTTP",
  socks: "SOCKS",
  ssh: "SSH",
  wireguard: "WireGuard",
  "openvpn-client": "OpenVPN",
};

export function makeProxy(profile: ProfileProxy, known?: OutboundInfo, pose?: Partial<OutboundInfo>): RunProxy {
  const { tag, protocol, host, port } = profile;
  const facts = inventedFacts(tag);
  const info = create(OutboundInfoSchema, {
    tag,
    tagDisplay: tag.split("§", 1)[0]?.trimEnd(),
    type: typeNames[protocol] ?? protocol.charAt(0).toUpperCase() + protocol.slice(1),
    host,
    port,
    isSecure: true,
    isVisible: true,
    serverIpinfo: facts.server,
    ipinfo: known?.ipinfo && { ...known.ipinfo, fromCache: true },
    sortDelay: known?.sortDelay,
    lastUse: known?.lastUse,
    uploadSpeed: known?.uploadSpeed,
    uploadSpeedCached: Boolean(known?.uploadSpeed),
    downloadSpeed: known?.downloadSpeed,
    downloadSpeedCached: Boolean(known?.downloadSpeed),
  });
  return { profile, facts, info, pose };
}

/** The proxies of a run and the groups that choose among them: all that the lists of outbounds show. */
export class Outbounds {
  readonly changes = new Subject<void>();
  #proxies: readonly RunProxy[] = [];
  #byTag = new Map<string, RunProxy>();
  #groups: readonly Group[] = [];
  #hop?: OutboundInfo;
  #picking = false;

  get proxies() {
    return this.#proxies;
  }

  load(proxies: readonly RunProxy[], options: LoadOptions = {}) {
    const { ruleGroups = [], goal = "lowest", selected = {}, picking = false } = options;
    this.#byTag = new Map(proxies.map((proxy) => [proxy.info.tag, proxy]));
    this.#proxies = [...this.#byTag.values()];
    this.#picking = picking;
    const tags = [...this.#byTag.keys()];
    const groups: readonly Group[] = [
      { tag: "select", type: "Selector", members: [...autoGroups, ...tags], selected: goal },
      { tag: "lowest", type: "URLTest", members: tags },
      { tag: "balance", type: "Balancer", members: tags },
      ...ruleGroups.map((group) => ({ ...group, type: "Selector", members: ["lowest", ...tags] })),
    ];
    this.#groups = groups.map((group) => {
      const member = selected[group.tag] ?? "";
      return group.selected && group.members.includes(member) ? { ...group, selected: member } : group;
    });
    this.changes.next();
  }

  update(info: OutboundInfo, change: Partial<OutboundInfo>) {
    Object.assign(info, change);
    this.changes.next();
  }

  /** The extra hop before or after the proxies; none while no chain is on. */
  showHop(hop: OutboundInfo | undefined) {
    this.#hop = hop;
    this.changes.next();
  }

  get isPicking() {
    return this.#picking;
  }

  /** Begins to pick anew, with all awake and nothing known of those that slept. */
  wakeAll() {
    for (const { info } of this.#proxies) if (info.resting) Object.assign(info, { resting: false, urlTestDelay: 0 });
    this.#picking = true;
    this.changes.next();
  }

  /** Ends the picking: all but these proxies and the one that the user picked go to rest. */
  keepAwake(awake: ReadonlySet<RunProxy>) {
    for (const proxy of this.#proxies) proxy.info.resting = !awake.has(proxy) && proxy !== this.pickedByHand;
    this.#picking = false;
    this.changes.next();
  }

  /** The proxy that carries the traffic. */
  get inUse() {
    return this.pickedByHand ?? this.#fastest;
  }

  /** The tags that the traffic passes, in order. */
  get chain() {
    const { tag = "", selected = "" } = this.#groups[0] ?? {};
    return [...new Set([tag, selected, this.inUse?.info.tag ?? ""])].filter(Boolean);
  }

  /** The proxy that the user picked in the main group; none while a group picks it. */
  get pickedByHand() {
    return this.#byTag.get(this.#groups[0]?.selected ?? "");
  }

  get anyAnswers() {
    return this.#proxies.some(({ info }) => !info.resting && answers(info));
  }

  get allTested() {
    return this.#proxies.every(({ info }) => info.resting || info.urlTestDelay !== 0);
  }

  /** The proxies that a tag stands for: one, a group's that are awake, or for an empty tag the one in use. */
  resolve(tag: string): readonly RunProxy[] {
    if (this.#groups.some((group) => group.tag === tag)) return this.#awake;
    const proxy = tag === "" ? this.inUse : this.#byTag.get(tag);
    return proxy ? [proxy] : [];
  }

  /** Selects and wakes a member; says why when that is refused. */
  select(groupTag: string, memberTag: string): string | undefined {
    const group = this.#groups.find(({ tag }) => tag === groupTag);
    if (!group?.selected) return `"${groupTag}" is no group to select in`;
    if (!group.members.includes(memberTag)) return `"${memberTag}" is not in the group "${groupTag}"`;
    group.selected = memberTag;
    const proxy = this.#byTag.get(memberTag);
    if (proxy) proxy.info.resting = false;
    this.changes.next();
  }

  /** Every group with all its members, in the profile's order or with the current one first. */
  list(order: "stored" | "currentFirst"): MessageInitShape<typeof OutboundGroupListSchema> {
    const fastest = this.#fastest;
    if (!fastest) return { chainHop: this.#hop };
    return {
      chainHop: this.#hop,
      items: this.#groups.map((group) => {
        const selected = group.selected ?? fastest.info.tag;
        const items = group.members.map((tag) => {
          const info = this.#memberInfo(tag, fastest.info);
          return tag === selected ? { ...info, isSelected: true } : info; // thousands of copies would take their time
        });
        if (order === "currentFirst") items.sort((a, b) => Number(b.isSelected) - Number(a.isSelected));
        return {
          tag: group.tag,
          type: group.type,
          selected,
          selectable: group.selected !== undefined,
          keepTopPicking: this.#picking,
          items,
        };
      }),
    };
  }

  /** A proxy, or a group with the results of the proxy that it chose. */
  #memberInfo(tag: string, chosen: OutboundInfo): OutboundInfo {
    const proxy = this.#byTag.get(tag);
    if (proxy) return proxy.pose ? { ...proxy.info, ...proxy.pose } : proxy.info;
    const { urlTestDelay, urlTestTime, sortDelay, ipinfo, serverIpinfo } = chosen;
    return create(OutboundInfoSchema, {
      tag,
      tagDisplay: tag,
      type: this.#groups.find((group) => group.tag === tag)?.type,
      isGroup: true,
      isSecure: true,
      isVisible: true,
      groupSelectedTag: chosen.tag,
      groupSelectedTagDisplay: chosen.tagDisplay,
      urlTestDelay,
      urlTestTime,
      sortDelay,
      ipinfo,
      serverIpinfo,
    });
  }

  get #awake() {
    return this.#proxies.filter(({ info }) => !info.resting);
  }

  get #fastest(): RunProxy | undefined {
    const working = this.#awake.filter(({ info }) => answers(info));
    return working.sort((a, b) => a.info.urlTestDelay - b.info.urlTestDelay)[0] ?? this.#awake[0];
  }
}
