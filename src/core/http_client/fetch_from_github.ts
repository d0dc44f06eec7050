import {
  FetchUrlError,
  FetchUrlErrorSchema,
  type FetchUrlResponse,
} from "../../korvanecore/generated/kcore/fetch_pb.ts";
import { korvaneCoreServiceProvider } from "../../korvanecore/korvane_core_service_provider.ts";
import { enumName } from "../../korvanecore/rpc_texts.ts";
import { appInfoProvider } from "../model/app_info_provider.ts";
import type { Ref } from "../state/ref.ts";

/** The code host is blocked or refuses the user's network; a proxy may help. */
export class GithubUnreachable extends Error {
  readonly detail: string;

  constructor(detail: string) {
    super(`GitHub unreachable: ${detail}`);
    this.name = "GithubUnreachable";
    this.detail = detail;
  }

  override toString(): string {
    return this.message;
  }
}

/** Downloads through the core, which knows ways to the code host; any status that is a true answer is one here. */
export async function fetchFromGithub(ref: Ref, url: string): Promise<FetchUrlResponse> {
  const { userAgent } = await ref.read(appInfoProvider.future);
  const response = await ref.read(korvaneCoreServiceProvider).fetchUrl(url, 45_000, userAgent);
  const { error, errorDetail, statusCode } = response;
  const isAnswer = error === FetchUrlError.NONE;
  if (isAnswer && statusCode < 500 && ![403, 429, 451].includes(statusCode)) return response;
  const reason = isAnswer ? `HTTP ${statusCode}` : enumName(FetchUrlErrorSchema, error);
  throw new GithubUnreachable(errorDetail ? `${reason}: ${errorDetail}` : reason);
}
