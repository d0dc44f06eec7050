import { PlatformError } from "../platform/platform_error.ts";

/** Whether the device is at fault, not the database file: it is full, fails, or is busy. The file may be sound. */
export const isStorageError = (error: unknown): boolean =>
  error instanceof PlatformError && /^SQLITE_(FULL|IOERR|CANTOPEN|BUSY|LOCKED)/.test(error.code);
