import { workerTask } from "../../../core/utils/worker_task.ts";
import { profileProxies } from "../model/profile_proxy.ts";

workerTask(profileProxies);
