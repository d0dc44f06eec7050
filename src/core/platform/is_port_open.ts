import { catchError, firstValueFrom, map, of } from "rxjs";
import type { Network } from "./network.ts";

/** Returns whether something on this device accepts connections at the port. */
export function isPortOpen(network: Network, port: number, timeout = 5000): Promise<boolean> {
  const connection = network.tcp({ host: "127.0.0.1", port, timeout });
  return firstValueFrom(
    connection.pipe(
      map(() => true),
      catchError(() => of(false)),
    ),
    { defaultValue: false },
  );
}
