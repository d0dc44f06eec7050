/** The only places where the app has files; absolute paths on the device. */
export interface AppDirectories {
  readonly baseDir: string;
  readonly tempDir: string;
  readonly workingDir: string;
}

export interface FileInfo {
  readonly name: string;
  readonly isDirectory: boolean;
  readonly size: number;
  /** Milliseconds since 1970. */
  readonly modified: number;
}

/** The codes of the `PlatformError` with which a call fails. */
export type FileErrorCode = "not_found" | "outside_app" | "other";

/** Paths are absolute; one that leads out of the app's directories is refused. */
export interface Files {
  /** Makes the directories that are missing. */
  directories(): Promise<AppDirectories>;
  /** With `last`, only that many bytes from the end. */
  read(path: string, last?: number): Promise<Uint8Array>;
  /** All or nothing: the content goes to a companion ending in ".tmp", which is moved over the old file. */
  write(path: string, content: Uint8Array, options?: { ownerOnly?: boolean }): Promise<void>;
  /** Whether one of the texts is in the file, so that a long one needn't be read for it; false without a file. */
  contains(path: string, texts: readonly string[]): Promise<boolean>;
  append(path: string, content: Uint8Array): Promise<void>;
  copy(from: string, to: string): Promise<void>;
  /** None when there is nothing at the path. */
  info(path: string): Promise<FileInfo | null>;
  /** Empty when there is no such directory. */
  list(directory: string): Promise<FileInfo[]>;
  makeDirectory(path: string): Promise<void>;
  /** A directory goes with all that it holds; a missing file is no error. */
  remove(path: string): Promise<void>;
}
