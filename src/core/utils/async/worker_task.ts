type Answer<Output> = { readonly value: Output } | { readonly error: string };

/** Has a worker that was made for it do one task, and ends it. */
export const runInWorker = <Output>(worker: Worker, input?: unknown): Promise<Output> =>
  askWorker<Output>(worker, input).finally(() => worker.terminate());

/** For a worker with many tasks, one after another. It takes over what is transferred to it. */
export function askWorker<Output>(worker: Worker, input?: unknown, transferred: Transferable[] = []): Promise<Output> {
  return new Promise<Output>((resolve, reject) => {
    worker.onmessage = ({ data }: MessageEvent<Answer<Output>>) =>
      "value" in data ? resolve(data.value) : reject(new Error(data.error));
    worker.onerror = ({ message }) => reject(new Error(message || "the worker could not be loaded"));
    worker.postMessage(input, transferred);
  });
}

/** The worker's side: all that its file has to call. */
export function workerTask<Input, Output>(run: (input: Input) => Output | Promise<Output>): void {
  self.onmessage = async ({ data }: MessageEvent<Input>) => {
    try {
      self.postMessage({ value: await run(data) });
    } catch (error) {
      self.postMessage({ error: error instanceof Error ? error.message : String(error) });
    }
  };
}
