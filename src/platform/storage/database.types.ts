export type SqlValue = string | number | null;

export interface Queries {
  all<Row>(sql: string, args?: readonly (SqlValue | undefined)[]): Promise<Row[]>;
  first<Row>(sql: string, args?: readonly (SqlValue | undefined)[]): Promise<Row | null>;
  run(
    sql: string,
    args?: readonly (SqlValue | undefined)[],
  ): Promise<{ changes: number; lastInsertRowId: number }>;
}

/** One connection and one queue: statements run in the order issued, a transaction runs alone. */
export interface Database extends Queries {
  /**
   * Rolls back whole when the work fails. Inside, use only the handle: waiting for the database
   * itself there would wait for ever.
   */
  transaction<Result>(work: (tx: Queries) => Promise<Result>): Promise<Result>;
  close(): Promise<void>;
}
