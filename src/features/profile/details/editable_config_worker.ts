import { workerTask } from "../../../core/utils/worker_task.ts";
import { editableConfig } from "./editable_config.ts";

workerTask(editableConfig);
