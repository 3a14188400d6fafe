/** The phone's credential store, in memory. */
const credentials = new Map<string, string>();

export const AFTER_FIRST_UNLOCK_THIS_DEVICE_ONLY = 1;

export const getItemAsync = async (key: string) => credentials.get(key) ?? null;

export async function setItemAsync(key: string, value: string): Promise<void> {
  credentials.set(key, value);
}

export async function deleteItemAsync(key: string): Promise<void> {
  credentials.delete(key);
}
