import { decodeTextBytes } from "../../../core/utils/decode_text.ts";
import { workerTask } from "../../../core/utils/worker_task.ts";
import { profileProxies } from "../model/profile_proxy.ts";

workerTask((config: Uint8Array) => profileProxies(decodeTextBytes(config)));
