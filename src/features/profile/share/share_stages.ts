import { failure, type Result, success } from "../../../core/utils/result.ts";
import type { KorvaneCoreService } from "../../../korvanecore/korvane_core_service.ts";
import type { Carriers, Disguise, DisguiseLang, ShareLock } from "./stealth_options.ts";

/** Why the core can't lock a text, in its words. */
export class StealthFailure extends Error {}

/** Encrypts a configuration so that the app runs it, but shows it to nobody without the password. */
export async function lockStage(
  core: KorvaneCoreService,
  text: string,
  lock: ShareLock,
  password: string,
): Promise<string> {
  return lock === "none" ? text : encrypt(core, text, lock === "whole" ? "full" : lock, password);
}

/** Encrypts a text so that the app asks for the secret before it takes it in. */
export function openStage(core: KorvaneCoreService, text: string, secret: string): Promise<string> {
  return encrypt(core, text, "open", secret);
}

/** The text in each of the disguises, or why the core can't make it. */
export async function encodeVariants(
  core: KorvaneCoreService,
  text: string,
  methods: readonly Disguise[],
  lang: DisguiseLang,
  carriers: Carriers,
): Promise<ReadonlyMap<Disguise, Result<string, string>>> {
  const encode = async (method: Disguise) => {
    const { content, error } = await core.encodifyEncode(text, method, lang, "", carrierOf(method, carriers));
    return [method, error ? failure(error) : success(content)] as const;
  };
  return new Map(await Promise.all(methods.map(encode)));
}

async function encrypt(core: KorvaneCoreService, text: string, mode: string, password: string): Promise<string> {
  const { content, error } = await core.configEncrypt(text, mode, password);
  if (error) throw new StealthFailure(error);
  return content;
}

function carrierOf(method: Disguise, carriers: Carriers): string {
  if (method === "zwc" || method === "stealth") return carriers[method];
  const before = carriers["mini.before"].trim();
  const after = carriers["mini.after"].trim();
  if (method !== "mini" || !(before || after)) return "";
  return [before, "{}", after].filter(Boolean).join(" ");
}
