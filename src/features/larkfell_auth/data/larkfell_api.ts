import type { JsonObject, JsonValue } from "@bufbuild/protobuf";
import { firstValueFrom, of, toArray } from "rxjs";
import { readAnswer } from "../../../core/http_client/dio_http_client.ts";
import { HttpClientError } from "../../../core/http_client/http_client_error.ts";
import { deviceLocalesProvider } from "../../../core/localization/locale_preferences.ts";
import { webAddresses } from "../../../core/model/web_addresses.ts";
import type { HttpRequest, Network } from "../../../core/platform/network.ts";
import { platformProvider } from "../../../core/platform/platform_provider.ts";
import { provider } from "../../../core/state/provider.ts";
import { isPlainObject, tryParsePlainJson } from "../../../core/utils/plain_json.ts";
import { LarkfellAuthException } from "../model/larkfell_auth_exception.ts";
import { LarkfellSubscription } from "../model/larkfell_subscription.ts";
import { larkfellTexts } from "../model/larkfell_texts.ts";
import { PortalUnreachable } from "../model/portal_unreachable.ts";

interface LarkfellSession {
  /** Goes with every later call. */
  readonly token: string;
  readonly email: string;
}

const timeout = 20_000;

interface Answer {
  readonly status: number;
  /** None when it isn't a JSON object. */
  readonly body: JsonObject | null;
}

/**
 * The provider's portal. A call throws a `LarkfellAuthException` with what the portal has to say, or another error
 * that presents itself when the portal can't be reached or understood.
 */
export class LarkfellApi {
  readonly #network: Pick<Network, "request">;
  readonly #deviceLanguage: () => Promise<string | undefined>;

  constructor(network: Pick<Network, "request">, deviceLanguage: () => Promise<string | undefined>) {
    this.#network = network;
    this.#deviceLanguage = deviceLanguage;
  }

  async login(email: string, password: string): Promise<LarkfellSession> {
    const typed = email.trim();
    const { status, body } = await this.#send(
      {
        url: `${webAddresses.portal}/api/customers/login`,
        method: "POST",
        headers: [["content-type", "application/json"]],
      },
      { email: typed, password },
    );
    const token = body?.token;
    if (status !== 200 || typeof token !== "string") {
      throw new LarkfellAuthException(errorIn(body) ?? larkfellTexts.login.failed(status));
    }
    const known = isPlainObject(body?.user) ? body.user.email : undefined;
    return { token, email: typeof known === "string" ? known : typed };
  }

  /** In the portal's order. */
  async fetchSubscriptions(token: string): Promise<readonly LarkfellSubscription[]> {
    const { status, body } = await this.#send({
      url: `${webAddresses.portal}/api/portal/subscriptions?locale=${portalLocale(await this.#deviceLanguage())}`,
      headers: [["authorization", `JWT ${token}`]],
    });
    if (status !== 200 || !body) {
      throw new LarkfellAuthException(errorIn(body) ?? larkfellTexts.subscriptions.failed(status));
    }
    try {
      return ((body.docs as JsonValue[]) ?? []).filter(isPlainObject).map(LarkfellSubscription.fromJson);
    } catch (error) {
      throw new HttpClientError("badResponse", "the portal's list can't be read", { cause: error });
    }
  }

  /** Those to connect with come first. */
  async fetchSortedSubscriptions(token: string): Promise<readonly LarkfellSubscription[]> {
    return (await this.fetchSubscriptions(token)).toSorted((a, b) => connectRank(a) - connectRank(b));
  }

  async #send(request: HttpRequest, body?: JsonObject): Promise<Answer> {
    const outgoing = body && of(new TextEncoder().encode(JSON.stringify(body)));
    const limits = { sendTimeout: timeout, receiveTimeout: timeout };
    try {
      const events = this.#network.request({ ...request, ...limits }, outgoing).pipe(toArray());
      const { status, text } = await readAnswer(await firstValueFrom(events));
      return { status, body: parseObject(text) };
    } catch (error) {
      throw new PortalUnreachable(error);
    }
  }
}

export const larkfellApiProvider = provider(
  (ref) =>
    new LarkfellApi(ref.watch(platformProvider).network, async () => (await ref.read(deviceLocalesProvider.future))[0]),
);

/** The portal speaks three languages. */
function portalLocale(deviceLocale = ""): "zh" | "ja" | "en" {
  const language = deviceLocale.slice(0, 2).toLowerCase();
  return language === "zh" || language === "en" ? language : "ja";
}

function errorIn(body: JsonObject | null): string | null {
  const first = Array.isArray(body?.errors) ? body.errors[0] : undefined;
  const found = [isPlainObject(first) ? first.message : undefined, body?.errorCode];
  return found.find((text) => typeof text === "string") ?? null;
}

function parseObject(text: string): JsonObject | null {
  const value = tryParsePlainJson(text);
  return isPlainObject(value) ? value : null; // a web page, most of the time
}

const connectRank = ({ status }: LarkfellSubscription) => (status === "active" ? 0 : status === "grace_period" ? 1 : 2);
