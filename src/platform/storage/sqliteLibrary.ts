export const loadSqlite = () => import('expo-sqlite');

/** Left to the system: an iPhone may end an app that holds a lock while another is in front. */
export const LOCKING = '';

/** It names the reason itself. */
export const explainSqlite = async (error: unknown): Promise<unknown> => error;
