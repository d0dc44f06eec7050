/** The app keeps files in these directories only. Their paths are absolute. */
export interface AppDirectories {
  readonly baseDir: string;
  readonly tempDir: string;
  readonly workingDir: string;
}

export interface FileInfo {
  readonly name: string;
  readonly isDirectory: boolean;
  readonly size: number;
  /** In milliseconds since 1970, and finer than a second: by it and `size`, the app tells one content from the next. */
  readonly modified: number;
}

/** A file operation fails with a `PlatformError` that has one of these codes. */
export type FileErrorCode = "not_found" | "outside_app" | "other";

/** Paths are absolute; one that leads out of the app's directories is refused. */
export interface Files {
  /** Returns the app's directories, and creates those that are missing. */
  directories(): Promise<AppDirectories>;
  /** Reads the whole file, or only its `last` bytes. */
  read(path: string, last?: number): Promise<Uint8Array>;
  /** The write is atomic: the content goes to a ".tmp" file beside the old file, and is then renamed over it. */
  write(path: string, content: Uint8Array, options?: { ownerOnly?: boolean }): Promise<void>;
  /** Searches a file for any of the texts, so that the page needn't load a large one. A missing file gives false. */
  contains(path: string, texts: readonly string[]): Promise<boolean>;
  append(path: string, content: Uint8Array): Promise<void>;
  copy(from: string, to: string): Promise<void>;
  /** Returns null if there is nothing at the path. */
  info(path: string): Promise<FileInfo | null>;
  /** Returns an empty list if there is no such directory. */
  list(directory: string): Promise<FileInfo[]>;
  makeDirectory(path: string): Promise<void>;
  /** Removes a file, or a directory with its contents. A missing file is not an error. */
  remove(path: string): Promise<void>;
}
