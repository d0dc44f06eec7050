export type SqlValue = string | number | bigint | Uint8Array | null;

export interface SqlStatement {
  readonly sql: string;
  readonly parameters: readonly SqlValue[];
}

export interface SqlResult {
  readonly rows: readonly Record<string, SqlValue>[];
  readonly changes: number;
}

/** SQLite on a thread of its own. Its errors have the name of the result code, such as "SQLITE_FULL", as their code. */
export interface Database {
  /** Opens a file of the app and answers the connection's number. The connection ends with the page. */
  open(path: string, options?: { readOnly?: boolean }): Promise<number>;
  /** Runs the statements one after another, up to the first that fails. */
  execute(connection: number, statements: readonly SqlStatement[]): Promise<SqlResult[]>;
  close(connection: number): Promise<void>;
}
