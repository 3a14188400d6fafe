export const loadSqlite = () => import('expo-sqlite');

/** It names the reason itself. */
export const explainSqlite = async (error: unknown): Promise<unknown> => error;
