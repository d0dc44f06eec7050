export type SqlValue = string | number | bigint | Uint8Array | null;

export interface SqlStatement {
  readonly sql: string;
  readonly parameters: readonly SqlValue[];
}

export interface SqlResult {
  readonly rows: readonly Record<string, SqlValue>[];
  readonly changes: number;
}

/** SQLite runs on a thread of its own. The code of an error is the name of its result code, such as "SQLITE_FULL". */
export interface Database {
  /** Opens a file of the app and returns the connection's number. The connection is closed when the page goes away. */
  open(path: string, options?: { readOnly?: boolean }): Promise<number>;
  /** Runs the statements in order and stops at the first one that fails. It starts no transaction by itself. */
  execute(connection: number, statements: readonly SqlStatement[]): Promise<SqlResult[]>;
  close(connection: number): Promise<void>;
}
