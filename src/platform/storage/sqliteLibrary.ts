export const loadSqlite = () => import('expo-sqlite');
