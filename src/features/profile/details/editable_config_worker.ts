/*
 * Runs `editableConfig` in a worker, on the text sent to it.
 */
import { workerTask } from "../../../core/utils/async/worker_task.ts";
import { editableConfig } from "./editable_config.ts";

workerTask(editableConfig);
