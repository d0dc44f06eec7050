/*
 * Takes what the user pasted or picked, finds out whether it is a link, a configuration, an
 * encrypted text or an archive, and hands it to the profile repository as a remote or a local
 * profile. Pasted text is first revealed, then sorted into addRemote or addLocal; a file is turned
 * into text and takes the same way, except that an archive goes straight to addLocal. Steps that
 * need the user open a dialog and wait for it. Private steps throw when the user cancels or the
 * text is unusable, and attempt hands what is thrown to asProfileFailure.
 */
import { readTranslations } from "../../../core/localization/translations_provider.ts";
import { appLogger } from "../../../core/logger/logger.ts";
import type { PickedFile } from "../../../core/platform/device.ts";
import { dialogNotifierProvider } from "../../../core/router/dialog/dialog_notifier.ts";
import type { Ref } from "../../../core/state/ref.ts";
import { importedText, LinkParser } from "../../../core/utils/addresses/link_parser.ts";
import { exceptionHandler } from "../../../core/utils/exception_handler.ts";
import { failure, type Result, valueOrThrow } from "../../../core/utils/result.ts";
import { decodeTextBytes, safeDecodeBase64 } from "../../../core/utils/text/decode_text.ts";
import { readZipText } from "../../../core/utils/text/read_zip_text.ts";
import { EncodifyStatus } from "../../../korvanecore/generated/kcore/profile_pb.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";
import { ovpnNeedsCredentials, ovpnServer, ovpnWithCredentials } from "../credentials/ovpn_text.ts";
import { orAsProxy } from "../data/http_proxy_link.ts";
import { profileRepositoryProvider } from "../data/profile_repository.ts";
import type { DownloadOptions } from "../data/subscription_downloader.ts";
import { SubscriptionPreferences } from "../data/subscription_preferences.ts";
import type { DuplicateProfileChoice } from "../model/duplicate_profile_choice.ts";
import {
  asProfileFailure,
  ProfileCancelByUserFailure,
  type ProfileFailure,
  ProfileInvalidConfigFailure,
} from "../model/profile_failure.ts";
import { isEncryptedLink } from "../model/profile_lock.ts";
import type { UserOverride } from "../model/user_override.ts";
import { downloadSignedIn } from "./sign_in.ts";

export type Adding = Promise<Result<unknown, ProfileFailure>>;

const logger = appLogger("AddProfileNotifier");

/** Finds out what the user gave, asks for what it lacks, and has it stored. */
export class ProfileAdder {
  readonly #ref: Ref;
  readonly #download: DownloadOptions;

  constructor(ref: Ref, download: DownloadOptions) {
    this.#ref = ref;
    this.#download = download;
  }

  /** A link, a configuration, or either of them encrypted or disguised. */
  addText(given: string): Adding {
    return attempt(async () => {
      const text = await this.#reveal(given);
      // An encrypted text may hide a link or a configuration. A link is downloaded from here,
      // without the blanks around it; a configuration falls through to the steps below, still
      // encrypted. If the core reports an error, #hidesLink throws and nothing is added.
      if (isEncryptedLink(text) && (await this.#hidesLink(text))) return this.addRemote(text.trim());
      const link = LinkParser.parse(text);
      // Base64 is undone before the check for credentials, which has to read the configuration
      // itself.
      if (!link) return this.addLocal(await this.#withOvpnCredentials(safeDecodeBase64(text)));
      const userOverride = link.name ? { name: link.name } : undefined;
      // Kept as a function so that no download starts before the choice below is made.
      const add = () => this.addRemote(link.url, userOverride);
      const isStored = valueOrThrow(await (await this.#profiles).hasLink(link.url));
      // A link that is already stored is known to be a subscription and is fetched again. For a
      // new one orAsProxy gets both ways: to add it as a subscription, or to store the link itself
      // as the content of a local profile.
      return isStored ? add() : orAsProxy(link.url, add, () => this.addLocal(link.url, userOverride));
    });
  }

  /** An archive becomes one profile with all that is in it. */
  addFile({ name, content }: PickedFile): Adding {
    if (isArchive(name, content)) {
      const text = readZipText(content);
      // The profile is named after the archive, so "work.ZIP" gives "work". An archive known by
      // its first bytes alone keeps its whole name. Without any text in it, it is refused with no
      // message of its own.
      return text ? this.addLocal(text, { name: name.replace(/\.zip$/i, "") }) : refuse();
    }
    const text = decodeTextBytes(content);
    return text.trim() ? this.addText(text) : refuse(this.#texts.addFrom.fileEmpty);
  }

  addRemote(url: string, userOverride?: UserOverride): Adding {
    logger.debug("adding remote profile");
    // Asked once, however often the download has to be tried.
    let choice: Promise<DuplicateProfileChoice | null> | undefined;
    const onDuplicate = ({ name }: { name: string }) => {
      const question = () => import("../widget/add/duplicate_profile_dialog.tsx");
      // The promise is kept, not the answer, so a second try that comes while the dialog is open
      // waits for the same answer. A dialog closed without one gives null, and that isn't asked
      // again either.
      choice ??= this.#dialogs._show(question, { name }).then((answer) => answer ?? null);
      return choice;
    };
    return attempt(async () => {
      const profiles = await this.#profiles;
      // These options are shared by every try of the download. What is replaced is named by the
      // url as it was given, while the address to fetch may be a form of it that LinkParser.simple
      // has taken apart.
      const options = { ...this.#download, userOverride, activate: true, replaces: url, onDuplicate };
      const address = LinkParser.simple(url)?.url ?? url;
      return downloadSignedIn(this.#ref, address, (link) => profiles.upsertRemote(link, options));
    });
  }

  addLocal(content: string, userOverride?: UserOverride): Adding {
    logger.debug("adding profile, content");
    return attempt(async () => (await this.#profiles).addLocal(content, userOverride, this.#download.cancel));
  }

  get #profiles() {
    return this.#ref.read(profileRepositoryProvider.future);
  }

  get #dialogs() {
    return this.#ref.read(dialogNotifierProvider);
  }

  get #texts() {
    return readTranslations(this.#ref).pages.profiles;
  }

  /** What an import link, a disguise or a password hides; an ordinary text comes back as it is. */
  async #reveal(given: string): Promise<string> {
    const isSentence = /^https?:\S+\s/i.test(given.trim()); // a link with blanks in its name, or a disguise
    if (!isSentence && LinkParser.parse(given)) return given;
    const text = importedText(given.trim()) || given;
    const core = this.#ref.read(korvaneCoreServiceProvider);
    const secrets = [this.#ref.read(SubscriptionPreferences.hwid)];
    const { cannotUnderstand, wrongPassword } = this.#texts.protection;
    // The first try has just the device's own secret, so a text locked to it opens without a
    // question.
    let decoded = await core.encodifyDecode(text, secrets);
    // The error is still undefined in the first round, so the first dialog shows none. It is set
    // after each try but seen only if the core asks again: one wrong password and then the right
    // one make two dialogs, the second with the error.
    for (let error: string | undefined; decoded.status === EncodifyStatus.ENCODIFY_NEED_PASSWORD; ) {
      const question = { message: cannotUnderstand, error };
      const password = await this.#dialogs._show(() => import("../widget/passwords/password_dialog.tsx"), question);
      // An empty password is a real answer and is tried; undefined means the dialog was closed,
      // which ends the whole adding.
      if (password === undefined) throw new ProfileCancelByUserFailure();
      decoded = await core.encodifyDecode(text, [...secrets, password]);
      error = wrongPassword;
    }
    // Text that can't be decoded isn't an error here, since most likely it was an ordinary
    // configuration. addText goes on with it.
    if (decoded.status !== EncodifyStatus.ENCODIFY_DECODED) return text;
    logger.debug(`decoded an encodify text (${decoded.method}, ${decoded.lang})`);
    return decodeTextBytes(decoded.content);
  }

  /** Whether an encrypted text is a subscription's link; else it is a configuration. */
  async #hidesLink(text: string): Promise<boolean> {
    const { error, canOpen, isLink } = await this.#ref.read(korvaneCoreServiceProvider).configInspect(text);
    if (!error) return isLink;
    const { cannotOpen, notALinkOrConfig } = this.#texts.protection;
    // If the text could be opened, the message gives the reason why its content is no use; if not,
    // it says that it can't be opened.
    throw new ProfileInvalidConfigFailure({ message: canOpen ? notALinkOrConfig({ reason: error }) : cannotOpen });
  }

  /** Without an answer it is added as it is; its server may ask again later. */
  async #withOvpnCredentials(content: string): Promise<string> {
    if (!ovpnNeedsCredentials(content)) return content;
    const { openvpnTitle, openvpnMsg } = this.#texts.credentials;
    const credentials = await this.#dialogs._show(() => import("../widget/passwords/credentials_dialog.tsx"), {
      title: openvpnTitle,
      message: openvpnMsg({ name: ovpnServer(content) }),
    });
    return credentials ? ovpnWithCredentials(content, credentials) : content;
  }
}

/**
 * A failure that the repository returns is already a Result, so asProfileFailure is for what is
 * thrown on the way.
 */
const attempt = (add: () => Adding): Adding => exceptionHandler(add, asProfileFailure);

const refuse = (message?: string): Adding => Promise.resolve(failure(new ProfileInvalidConfigFailure({ message })));

/**
 * Either sign is enough: the ending of the name, or the four bytes that start a ZIP entry, which
 * also finds an archive under another name. Content shorter than four bytes simply doesn't match.
 */
const isArchive = (name: string, content: Uint8Array) =>
  /\.zip$/i.test(name) || String.fromCharCode(...content.subarray(0, 4)) === "PK\x03\x04";
