import type { JsonValue } from "@bufbuild/protobuf";
import { PreferencesNotifier } from "../../../core/preferences/preferences_notifier.ts";
import { asText, optional } from "../../../core/preferences/stored_form.ts";
import { parseIso, toLocalIso } from "../../../core/utils/format/local_iso.ts";
import { isPlainObject } from "../../../core/utils/plain_json.ts";

const { create } = PreferencesNotifier;

type Times = ReadonlyMap<string, Date>;

const noTimes: Times = new Map();

/** What the scheduled updates remember from one start of the app to the next. */
export const ProfilesUpdatePreferences = {
  /** When the subscriptions were looked through last. */
  lastCheck: create("profiles_update_check", null, { form: optional(asText(parseIso, toLocalIso)), isQuiet: true }),
  /** By the profile's id: since when an update is due that doesn't succeed. */
  failingSince: create("profiles_update_failing_since", noTimes, {
    form: asText(parseTimes, formatTimes),
    isQuiet: true,
  }),
  /** The ids of those among them whose last try failed through no fault of theirs, so that they may well be sound. */
  failingOnNetwork: create<readonly string[]>("profiles_update_failing_on_network", [], { isQuiet: true }),
};

function parseTimes(text: string): Times | null {
  const json: JsonValue = JSON.parse(text);
  if (!isPlainObject(json)) return null;
  const times = Object.entries(json).map(([id, time]) => [id, parseIso(String(time))] as const);
  return new Map(times.filter((entry): entry is [string, Date] => entry[1] !== null));
}

function formatTimes(times: Times): string {
  return JSON.stringify(Object.fromEntries([...times].map(([id, time]) => [id, toLocalIso(time)])));
}
