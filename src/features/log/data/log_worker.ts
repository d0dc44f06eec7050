import { workerTask } from "../../../core/utils/worker_task.ts";
import { logWithoutSecrets } from "./log_without_secrets.ts";

workerTask(logWithoutSecrets);
