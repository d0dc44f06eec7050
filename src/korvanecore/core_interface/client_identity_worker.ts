/*
 * Runs makeClientIdentity as a worker's task, off the main thread.
 */
import { workerTask } from "../../core/utils/async/worker_task.ts";
import { makeClientIdentity } from "./make_client_identity.ts";

workerTask(makeClientIdentity);
