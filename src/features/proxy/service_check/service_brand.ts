/*
 * Maps the ids that the engine gives to services onto what the user sees: a name, a colour, an
 * icon and the text that explains the test. Names that are brands are plain strings, while the
 * others are functions of the translations and are resolved at the time of the call. An id missing
 * from the table still gets a usable look, so an engine that knows more services than the app
 * needs no change here. Both lookups are pure and keep nothing between calls.
 */
import InfinityIcon from "@mui/icons-material/AllInclusiveRounded";
import AssistantIcon from "@mui/icons-material/AssistantOutlined";
import OutlinedSparklesIcon from "@mui/icons-material/AutoAwesomeOutlined";
import SparklesIcon from "@mui/icons-material/AutoAwesomeRounded";
import BoltIcon from "@mui/icons-material/BoltRounded";
import ChatIcon from "@mui/icons-material/ChatBubbleOutlineRounded";
import AddressIcon from "@mui/icons-material/DnsOutlined";
import EditIcon from "@mui/icons-material/EditNoteRounded";
import ForumIcon from "@mui/icons-material/ForumOutlined";
import LibraryMusicIcon from "@mui/icons-material/LibraryMusicOutlined";
import TvIcon from "@mui/icons-material/LiveTvRounded";
import BookIcon from "@mui/icons-material/MenuBookOutlined";
import MovieIcon from "@mui/icons-material/MovieOutlined";
import MusicIcon from "@mui/icons-material/MusicNoteRounded";
import MusicVideoIcon from "@mui/icons-material/MusicVideoOutlined";
import GlobeIcon from "@mui/icons-material/PublicRounded";
import RocketIcon from "@mui/icons-material/RocketLaunchOutlined";
import SearchIcon from "@mui/icons-material/SearchRounded";
import VideoIcon from "@mui/icons-material/SmartDisplayOutlined";
import GamepadIcon from "@mui/icons-material/SportsEsportsOutlined";
import ConsoleIcon from "@mui/icons-material/VideogameAssetOutlined";
import type SvgIcon from "@mui/material/SvgIcon";
import type { Translations } from "../../../core/localization/translations.ts";
import { serviceDomains } from "../../../core/model/leak_test_services.ts";
import type { ServiceCheckResult } from "../../../korvanecore/generated/kcore/service_check_pb.ts";

/**
 * What the widgets get: here the name is already in the user's language, unlike in the table.
 */
export interface ServiceBrand {
  readonly name: string;
  readonly color: string;
  readonly Icon: typeof SvgIcon;
}

/**
 * Types the keys against the translations, so that a text renamed or removed there fails to
 * compile here.
 */
type Texts = Translations["dialogs"]["serviceCheck"];

/**
 * The name has to be omitted before it is declared again, because an interface can't widen the
 * type of a property that it inherits.
 */
interface Service extends Omit<ServiceBrand, "name"> {
  /**
   * A function where the name has to be translated: the table is built once when the module loads,
   * before any language is at hand, and must survive a change of language.
   */
  readonly name: string | ((t: Texts["services"]) => string);
  /** Of the text that explains its test. */
  readonly about: keyof Texts["about"];
}

/** By the engine's ids. */
const services = new Map<string, Service>(
  Object.entries({
    chatgpt: { name: "ChatGPT", color: "#10A37F", Icon: ChatIcon, about: "chatgpt" },
    claude: { name: "Claude", color: "#D97757", Icon: SparklesIcon, about: "claude" },
    gemini: { name: "Gemini", color: "#4285F4", Icon: OutlinedSparklesIcon, about: "gemini" },
    grok: { name: "Grok", color: "#8E8E93", Icon: BoltIcon, about: "grok" },
    copilot: { name: "Copilot", color: "#7B61FF", Icon: AssistantIcon, about: "copilot" },
    antigravity: { name: "Antigravity", color: "#34A853", Icon: RocketIcon, about: "antigravity" },
    notebooklm: { name: "NotebookLM", color: "#4285F4", Icon: BookIcon, about: "notebooklm" },
    qwen: { name: "Qwen", color: "#615CED", Icon: ForumIcon, about: "qwen" },
    meta_ai: { name: "Meta AI (Muse)", color: "#0668E1", Icon: InfinityIcon, about: "metaAi" },
    netflix: { name: "Netflix", color: "#E50914", Icon: MovieIcon, about: "netflix" },
    youtube_premium: { name: "YouTube Premium", color: "#FF0000", Icon: VideoIcon, about: "youtubePremium" },
    youtube_music: { name: "YouTube Music Premium", color: "#FF0000", Icon: LibraryMusicIcon, about: "youtubeMusic" },
    spotify: { name: "Spotify", color: "#1DB954", Icon: MusicIcon, about: "spotify" },
    prime_video: { name: "Prime Video", color: "#00A8E1", Icon: TvIcon, about: "primeVideo" },
    tiktok: { name: "TikTok", color: "#25F4EE", Icon: MusicVideoIcon, about: "tiktok" },
    google_search: { name: (t) => t.googleSearch, color: "#4285F4", Icon: SearchIcon, about: "googleSearch" },
    wikipedia_editing: { name: (t) => t.wikipediaEditing, color: "#9E9E9E", Icon: EditIcon, about: "wikipediaEditing" },
    steam: { name: (t) => t.steam, color: "#66C0F4", Icon: GamepadIcon, about: "steam" },
    playstation: { name: "PlayStation Network", color: "#0070D1", Icon: ConsoleIcon, about: "playstation" },
    ip_type: { name: (t) => t.ipType, color: "#9E9E9E", Icon: AddressIcon, about: "ipType" },
  } satisfies Record<string, Service>),
);

/** One that the app doesn't know goes by its id. */
export function serviceBrand({ dialogs }: Translations, id: string): ServiceBrand {
  // The fallback is a grey globe named by the id itself: "foo" is shown as "foo". As a map holds
  // nothing but its own entries, an id such as "constructor" ends up here as well.
  const { name, color, Icon } = services.get(id) ?? { name: id, color: "#9E9E9E", Icon: GlobeIcon };
  // Settles the two forms of a name: "netflix" gives its string as it is, "steam" calls its
  // function with the texts of the current language.
  return { name: typeof name === "string" ? name : name(dialogs.serviceCheck.services), color, Icon };
}

/** How it is tested. */
export function serviceAbout({ dialogs }: Translations, { id, about }: ServiceCheckResult): string {
  // Undefined for an id that isn't in the table; unlike the brand, the explanation then has
  // another place to come from.
  const service = services.get(id);
  // A known service is explained by the app's own translated text, found through its key:
  // "meta_ai" leads to "metaAi". For others the engine's explanation in the result is used, in
  // whatever language it came.
  const text = service ? dialogs.serviceCheck.about[service.about] : about;
  // Some texts are templates that name the domains used in a test, and these are filled in from
  // the shared list. The engine's text is a plain string and is returned untouched.
  return typeof text === "string" ? text : text(serviceDomains);
}
