import type { JsonValue } from "@bufbuild/protobuf";
import { PreferencesNotifier } from "../../../core/preferences/preferences_notifier.ts";
import { asText } from "../../../core/preferences/stored_form.ts";
import { provider } from "../../../core/state/provider.ts";
import { isPlainObject } from "../../../core/utils/plain_json.ts";
import { type NewTags, tagByNow } from "./new_tags.ts";

interface SelectedServer {
  /** The tag that the core knows. */
  readonly tag: string;
  /** The one that an update has given it since. */
  readonly newTag?: string | undefined;
}

type Servers = ReadonlyMap<string, SelectedServer>;

const storedServers = PreferencesNotifier.create<Servers>("selected_servers", new Map(), {
  form: asText(parse, (servers) => JSON.stringify(Object.fromEntries(servers))),
  area: "protected",
  isOptimistic: true,
  isQuiet: true,
});

/**
 * The servers that the user has picked in the tunnels of the profiles. The core keeps them by their tags, and takes
 * another one when an update has renamed them.
 */
export class SelectedServers {
  readonly #stored: PreferencesNotifier<Servers>;

  constructor(stored: PreferencesNotifier<Servers>) {
    this.#stored = stored;
  }

  /** None while the core picks. */
  of(profileId: string): SelectedServer | undefined {
    return this.#stored.state.get(profileId);
  }

  remember(profileId: string, tag: string | undefined): void {
    this.#set(profileId, tag === undefined ? undefined : { tag });
  }

  /** Looks for the server after an update of its profile. */
  follow(profileId: string, newTags: NewTags): void {
    const server = this.of(profileId);
    if (!server) return;
    const tag = tagByNow(newTags, server.newTag ?? server.tag);
    const newTag = tag === server.tag ? undefined : tag;
    this.#set(profileId, tag === undefined ? undefined : { tag: server.tag, newTag });
  }

  #set(profileId: string, server: SelectedServer | undefined) {
    const servers = new Map(this.#stored.state);
    if (server) servers.set(profileId, server);
    else servers.delete(profileId);
    void this.#stored.update(servers);
  }
}

export const selectedServersProvider = provider((ref) => new SelectedServers(ref.watch(storedServers.notifier)));

function parse(text: string): Servers | null {
  const json: JsonValue = JSON.parse(text);
  if (!isPlainObject(json)) return null;
  const servers = Object.entries(json as Record<string, Partial<SelectedServer> | null>);
  return new Map(servers.flatMap(([id, server]) => (server?.tag ? [[id, { ...server, tag: server.tag }]] : [])));
}
