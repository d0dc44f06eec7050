import { defer, type Observable, tap } from "rxjs";
import { infraLogger } from "../../../core/logger/logger.ts";
import { provider } from "../../../core/state/provider.ts";
import { exceptionHandler, handleExceptions } from "../../../core/utils/exception_handler.ts";
import { failure, type Result, success } from "../../../core/utils/result.ts";
import type { OutboundGroupList } from "../../../korvanecore/generated/kcore/outbounds_pb.ts";
import type { ServiceCheckReport } from "../../../korvanecore/generated/kcore/service_check_pb.ts";
import type { KorvaneCoreService } from "../../../korvanecore/korvane_core_service.ts";
import { korvaneCoreServiceProvider } from "../../../korvanecore/korvane_core_service_provider.ts";
import { type ProxyFailure, ProxyUnexpectedFailure } from "../model/proxy_failure.ts";

type Answer = Promise<Result<void, ProxyFailure>>;
type Groups = Observable<Result<OutboundGroupList, ProxyFailure>>;

const logger = infraLogger("ProxyRepository");
const asFailure = (error: unknown) => new ProxyUnexpectedFailure(error);

/** What the core knows of its outbounds, and what it can be asked to do with them. */
export class ProxyRepository {
  readonly #core: KorvaneCoreService;

  constructor(core: KorvaneCoreService) {
    this.#core = core;
  }

  /** The groups in use, the main group first; the first item of each is its current member. */
  watchActiveProxies(): Groups {
    return watch("error watching active proxies", () => this.#core.watchActiveGroups());
  }

  /** Every group with all its members. */
  watchProxies(): Groups {
    return watch("error watching proxies", () => this.#core.watchGroups());
  }

  selectProxy(groupTag: string, outboundTag: string): Answer {
    return attempt(() => this.#core.selectOutbound(groupTag, outboundTag));
  }

  /** Tests the delay of a group or an outbound; of the proxy in use for an empty tag. */
  urlTest(tag: string): Answer {
    return attempt(() => this.#core.urlTest(tag));
  }

  urlTestProxies(tags: readonly string[]): Answer {
    return attempt(() => this.#core.urlTest("", tags));
  }

  /** `size` is in bytes, here and below; an empty tag stands for the proxy in use. */
  uploadTest(tag: string, size: number): Answer {
    return attempt(() => this.#core.speedTest(tag, size, false));
  }

  downloadTest(tag: string, size: number): Answer {
    return attempt(() => this.#core.speedTest(tag, size, true));
  }

  startDeepSearch(tag: string): Answer {
    return attempt(() => this.#core.startDeepSearch(tag));
  }

  checkServices(tag: string): Observable<ServiceCheckReport> {
    return this.#core.checkServices(tag);
  }

  clearSpeedTests(): Answer {
    return attempt(() => this.#core.clearSpeedTests());
  }

  clearUsedMarks(): Answer {
    return attempt(() => this.#core.clearUsedMarks());
  }
}

export const proxyRepositoryProvider = provider((ref) => new ProxyRepository(ref.watch(korvaneCoreServiceProvider)));

const attempt = (call: () => Promise<Result<void, string>>): Answer =>
  exceptionHandler(async () => {
    const result = await call();
    return result.ok ? success() : failure(asFailure(result.failure));
  }, asFailure);

const watch = (complaint: string, open: () => Observable<OutboundGroupList>): Groups =>
  handleExceptions(defer(open).pipe(tap({ error: (error) => logger.error(complaint, error) })), asFailure);
