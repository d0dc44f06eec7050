import { workerTask } from "../../../core/utils/async/worker_task.ts";
import { logWithoutSecrets } from "./log_without_secrets.ts";

workerTask(logWithoutSecrets);
