import { BehaviorSubject } from "rxjs";
import type { Translations } from "../../../core/localization/translations.ts";
import { secureRandomBelow } from "../../../core/utils/secure_random.ts";
import { isSameSecret, type LanAnswer, type LanRequest, type LanSite } from "../../common/data/serve_on_lan.ts";
import { maxLinkLength, phoneImportPage } from "./phone_import_page.ts";

/** A link that a phone has sent. */
export interface PhoneEntry {
  readonly link: string;
  readonly remoteAddress: string;
}

export interface ReceivedLinks {
  /** Those that the user hasn't decided about, the oldest first. */
  readonly entries: readonly PhoneEntry[];
  /** Somebody guessed too often: nothing is served any more. */
  readonly isLocked: boolean;
}

const notFound: LanAnswer = { status: 404 };

/** The page on which people paste a link for this TV. Its path is short, since some type it. */
export class PhoneImportServer implements LanSite {
  readonly path = `/${Array.from({ length: 6 }, () => secureRandomBelow(10)).join("")}`;
  readonly received = new BehaviorSubject<ReceivedLinks>({ entries: [], isLocked: false });
  readonly failureStatus = 400;
  readonly #translations: Translations;
  #misses = 0;

  constructor(translations: Translations) {
    this.#translations = translations;
  }

  isAt(path: string): boolean {
    return isSameSecret(path, this.path);
  }

  answer(request: LanRequest): LanAnswer | Promise<LanAnswer> {
    if (this.received.value.isLocked) return notFound;
    switch (request.method) {
      case "GET":
      case "HEAD":
        return this.#page(200, request.query.has("sent") ? "sent" : undefined);
      case "POST":
        return this.#receive(request);
      default:
        return { status: 405, headers: [["allow", "GET, POST"]] };
    }
  }

  missed(path: string): void {
    if (/^\/(favicon\.ico|apple-touch-icon[-\w]*\.png)$/.test(path)) return; // browsers ask by themselves
    this.#misses++;
    if (this.#misses === 10) this.received.next({ ...this.received.value, isLocked: true });
  }

  /** The user has decided about it. */
  handled(entry: PhoneEntry): void {
    const { entries, isLocked } = this.received.value;
    this.received.next({ entries: entries.filter((other) => other !== entry), isLocked });
  }

  async #receive({ remoteAddress, header, readBody }: LanRequest): Promise<LanAnswer> {
    const [type = ""] = header("content-type")?.split(";") ?? [];
    if (type.trim().toLowerCase() !== "application/x-www-form-urlencoded") return { status: 415 };
    const body = await readBody(3 * maxLinkLength);
    if (!body) return { status: 413 };
    const link = readLink(body);
    if (link === null) return { status: 400 };
    if (link === "") return this.#page(400, "empty");
    if (new TextEncoder().encode(link).length > maxLinkLength) return { status: 413 };

    const { entries, isLocked } = this.received.value;
    if (entries.length >= 20) return { status: 429 };
    this.received.next({ entries: [...entries, { link, remoteAddress }], isLocked });
    return { status: 303, headers: [["location", `${this.path}?sent`]] };
  }

  #page(status: number, notice?: "sent" | "empty"): LanAnswer {
    const text = phoneImportPage(this.#translations, this.path, notice);
    return { status, type: "text/html; charset=utf-8", text };
  }
}

/** Of the form's fields; empty without one, null when it is not what a form sends. */
function readLink(body: Uint8Array): string | null {
  try {
    const form = new TextDecoder("utf-8", { fatal: true }).decode(body).replaceAll("+", " ");
    const fields = form.split("&").map((field) => field.split(/=(.*)/s).map(decodeURIComponent));
    return fields.find(([name]) => name === "link")?.[1]?.trim() ?? "";
  } catch {
    return null;
  }
}
