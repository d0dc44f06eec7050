import { workerTask } from "../../core/utils/worker_task.ts";
import { makeClientIdentity } from "./make_client_identity.ts";

workerTask(makeClientIdentity);
