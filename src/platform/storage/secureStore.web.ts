/**
 * Credentials in IndexedDB, encrypted with a key that the browser keeps and never hands out: a copy
 * of the stored data is worthless elsewhere.
 */
import type { SecureStore } from './secureStore.types';

interface Sealed {
  iv: Uint8Array<ArrayBuffer>;
  data: ArrayBuffer;
}

const KEY = 'key';

export const secureStore: SecureStore = {
  async get(service) {
    const sealed = await run<Sealed | undefined>('readonly', store => store.get(service));
    if (!sealed) return null;
    const plain = await crypto.subtle.decrypt(
      { name: 'AES-GCM', iv: sealed.iv },
      await getKey(),
      sealed.data,
    );
    return JSON.parse(new TextDecoder().decode(plain));
  },
  async set(service, account, secret) {
    const iv = crypto.getRandomValues(new Uint8Array(12));
    const plain = new TextEncoder().encode(JSON.stringify({ account, secret }));
    const data = await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, await getKey(), plain);
    await run('readwrite', store => store.put({ iv, data } satisfies Sealed, service));
  },
  async delete(service) {
    await run('readwrite', store => store.delete(service));
  },
};

async function getKey(): Promise<CryptoKey> {
  const stored = await run<CryptoKey | undefined>('readonly', store => store.get(KEY));
  if (stored) return stored;
  const key = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, [
    'encrypt',
    'decrypt',
  ]);
  await run('readwrite', store => store.put(key, KEY));
  return key;
}

async function run<Result>(
  mode: IDBTransactionMode,
  work: (store: IDBObjectStore) => IDBRequest,
): Promise<Result> {
  const database = await open();
  try {
    const transaction = database.transaction('credentials', mode);
    const request = work(transaction.objectStore('credentials'));
    return await new Promise((resolve, reject) => {
      transaction.oncomplete = () => resolve(request.result);
      transaction.onabort = () => reject(transaction.error);
    });
  } finally {
    database.close();
  }
}

function open(): Promise<IDBDatabase> {
  return new Promise((resolve, reject) => {
    const request = indexedDB.open('secure-store', 1);
    request.onupgradeneeded = () => request.result.createObjectStore('credentials');
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });
}
