export type SqlValue = string | number | null;

export interface SqlConnection {
  /** The result's rows, each as its values in the order of the selected columns. */
  all(sql: string, params?: readonly SqlValue[]): Promise<SqlValue[][]>;
  run(sql: string, params?: readonly SqlValue[]): Promise<void>;
  /** Runs several statements that take no parameters. */
  exec(sql: string): Promise<void>;
  close(): Promise<void>;
}

/**
 * Two connections to one file: the reader neither waits for a running transaction of the writer nor sees it before
 * its commit. The browser allows one connection only, so both are the same there.
 */
export interface SqlConnections {
  writer: SqlConnection;
  reader: SqlConnection;
}
