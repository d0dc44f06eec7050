import { catchError, map, type Observable, of } from "rxjs";
import { failure, type Result, success } from "./result.ts";

/** The result of the computation; what it throws becomes a failure. */
export async function exceptionHandler<T, F>(
  computation: () => Promise<Result<T, F>>,
  onError: (error: unknown) => F,
): Promise<Result<T, F>> {
  try {
    return await computation();
  } catch (error) {
    return failure(onError(error));
  }
}

/** Each value as a success; an error as one last failure. */
export function handleExceptions<T, F>(
  stream: Observable<T>,
  onError: (error: unknown) => F,
): Observable<Result<T, F>> {
  return stream.pipe(
    map((value) => success(value)),
    catchError((error: unknown) => of(failure(onError(error)))),
  );
}
