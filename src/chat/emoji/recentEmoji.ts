/** The emoji that were last picked on this device, whoever was signed in. */
import { useEffect, useState } from 'react';
import { StorageUtils } from '../../core/device/keyValue';
import { asList } from '../../core/read';

const KEY = 'emoji_recent';
const MOST = 8;

/** The newest first, and the way to put one there. */
export function useRecentEmoji() {
  const [recent, setRecent] = useState<readonly string[]>([]);
  useEffect(() => {
    void StorageUtils.getObject<unknown>(KEY).then(stored =>
      setRecent(asList(stored).filter(key => typeof key === 'string')),
    );
  }, []);
  const remember = (key: string) => {
    const keys = [key, ...recent.filter(other => other !== key)].slice(0, MOST);
    setRecent(keys);
    void StorageUtils.setObject(KEY, keys);
  };
  return { recent, remember };
}
