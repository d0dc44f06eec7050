import { failure, type Result, success } from "../../../core/utils/result.ts";
import { sameValue } from "../../../core/utils/same_value.ts";
import type { KorvaneCoreService } from "../../../korvanecore/korvane_core_service.ts";
import { errorText } from "../../../korvanecore/rpc_texts.ts";
import { hasEncryptedConfigPrefix, stripEncPrefix } from "../model/profile_lock.ts";
import { isJsonText, qrTextOf } from "./qr_text.ts";
import { encodeVariants, lockStage, openStage } from "./share_stages.ts";
import { smsParts } from "./sms_parts.ts";
import { type Disguise, disguises, openSecret, type StealthOptions } from "./stealth_options.ts";

export interface SharedText {
  readonly text: string;
  /** In characters. */
  readonly length: number;
  readonly smsParts: number;
  readonly isJson: boolean;
  /** The text, or the same in a shorter form, if a QR code that is easy to scan can hold it. */
  readonly qrText: string | undefined;
}

export interface ShareResult {
  /** What goes out, or why nothing does. */
  readonly shared: Result<SharedText, string>;
  /** By disguise; without one under `undefined`. */
  readonly lengths: ReadonlyMap<Disguise | undefined, number>;
}

/** Encrypted texts up to this length are put into all disguises, for the user to compare them. */
const comparableLength = 16_384;

/** Makes one text ready to share. A stage runs again only when something has changed for it. */
export function createShareMaker(
  core: KorvaneCoreService,
  source: string,
): (options: StealthOptions) => Promise<ShareResult> {
  const lock = rememberLast(lockStage);
  const open = rememberLast(openStage);
  const encode = rememberLast(encodeVariants);

  const encrypt = async (text: string, secret: string) => stripEncPrefix(await open(core, text, secret));

  /** Whatever is disguised is encrypted too. */
  async function hide(plain: string, { method, opening, lang, carriers }: StealthOptions) {
    if (!method && plain.length > comparableLength) return notHidden;
    const isEncrypted = opening !== "none" || hasEncryptedConfigPrefix(plain);
    const hidden = isEncrypted ? plain : await encrypt(plain, "");
    const payload = stripEncPrefix(hidden);
    const methods = payload.length > comparableLength ? disguises.filter((other) => other === method) : disguises;
    return { hidden, variants: await encode(core, payload, methods, lang, carriers) };
  }

  return async (options) => {
    const { method, opening } = options;
    const lengths = new Map<Disguise | undefined, number>();
    try {
      const locked = await lock(core, source, options.lock, options.lockPassword);
      const plain = opening === "none" ? locked : await encrypt(locked, openSecret(options));
      lengths.set(undefined, countCharacters(plain));
      const { hidden, variants } = await hide(plain, options).catch((error) => {
        if (method) throw error;
        return notHidden; // there is just nothing to compare
      });
      for (const [disguise, made] of variants) if (made.ok) lengths.set(disguise, countCharacters(made.value));

      const made = method ? (variants.get(method) ?? failure("")) : success(plain);
      if (!made.ok) return { shared: made, lengths };
      const text = made.value;
      const compressed = variants.get("compressed");
      const qrText = qrTextOf(text, [(method && hidden) ?? plain, ...(compressed?.ok ? [compressed.value] : [])]);
      const measures = { length: countCharacters(text), smsParts: smsParts(text), isJson: isJsonText(text) };
      return { shared: success({ text, qrText, ...measures }), lengths };
    } catch (error) {
      return { shared: failure(errorText(error)), lengths };
    }
  };
}

const notHidden = { hidden: undefined, variants: new Map<Disguise, Result<string, string>>() };

/** Those that take two places in a string count once. */
const countCharacters = (text: string) => text.length - (text.match(/[\ud800-\udbff][\udc00-\udfff]/g)?.length ?? 0);

/** Calls again only for other arguments than the last ones, or when it has failed. */
function rememberLast<A extends unknown[], T>(call: (...args: A) => Promise<T>): (...args: A) => Promise<T> {
  let last: { readonly args: A; readonly result: Promise<T> } | undefined;
  return (...args) => {
    if (last && sameValue(last.args, args)) return last.result;
    const result = call(...args);
    last = { args, result };
    result.catch(() => {
      if (last?.result === result) last = undefined;
    });
    return result;
  };
}
