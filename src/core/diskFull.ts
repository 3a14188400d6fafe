/**
 * As a browser, SQLite, Android and iOS say it, the last in the person's own language. Only the first
 * has a name for it.
 */
const SIGNS =
  /QuotaExceeded|SQLITE_FULL|disk is full|ENOSPC|(no|enough|out of) space|空间(不足|不够|已满)|可用空间/i;

/** For whatever writes to the device: trying again is of no use while there is no room. */
export const explainWriteFailure = (error: unknown, otherwise: string) =>
  error instanceof Error && SIGNS.test(`${error.name} ${error.message}`)
    ? '存储空间不足，请清理后重试'
    : otherwise;
