/**
 * Small values that stay on the device. Nothing here fails: a broken store is reported in the log,
 * reads as empty and drops what is written.
 */
import { keyValue } from '../../platform/storage/keyValue';
import { logError } from '../log';

export const StorageUtils = {
  getString: (key: string) => guarded('getString', () => keyValue.getItem(key)),

  async setString(key: string, text: string): Promise<void> {
    await guarded('setString', () => keyValue.setItem(key, text));
  },

  /** Null also when the stored text is empty or no JSON. */
  getObject: <Value>(key: string) =>
    guarded('getObject', async (): Promise<Value | null> => {
      const text = await keyValue.getItem(key);
      return text ? JSON.parse(text) : null;
    }),

  async setObject(key: string, value: unknown): Promise<void> {
    await guarded('setObject', () => keyValue.setItem(key, JSON.stringify(value)));
  },

  async remove(key: string): Promise<void> {
    await guarded('remove', () => keyValue.removeItem(key));
  },

  async clearAll(): Promise<void> {
    await guarded('clearAll', () => keyValue.clear());
  },

  getAllKeys: async () => (await guarded('getAllKeys', () => keyValue.getAllKeys())) ?? [],
};

export const storage = {
  getItem: StorageUtils.getString,
  setItem: StorageUtils.setString,
  removeItem: StorageUtils.remove,
};

/** For the `storage` option of a persisted store. */
export const jsonStorage = {
  getItem: StorageUtils.getObject,
  setItem: StorageUtils.setObject,
  removeItem: StorageUtils.remove,
};

async function guarded<Result>(
  operation: string,
  run: () => Promise<Result>,
): Promise<Result | null> {
  try {
    return await run();
  } catch (error) {
    logError(`${operation} error:`, error);
    return null;
  }
}
