/*
 * Decodes a configuration's bytes and lists its proxies off the page's main thread.
 */
import { workerTask } from "../../../core/utils/async/worker_task.ts";
import { decodeTextBytes } from "../../../core/utils/text/decode_text.ts";
import { profileProxies } from "../model/profile_proxy.ts";

workerTask((config: Uint8Array) => profileProxies(decodeTextBytes(config)));
