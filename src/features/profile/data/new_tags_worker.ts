/*
 * Makes `findNewTags` the task that this worker module runs.
 */
import { workerTask } from "../../../core/utils/async/worker_task.ts";
import { findNewTags } from "./new_tags.ts";

workerTask(findNewTags);
