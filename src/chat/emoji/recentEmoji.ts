/** The emoji that were last picked on this device, whoever was signed in. */
import { useEffect, useRef, useState } from 'react';
import { StorageUtils } from '../../core/device/keyValue';
import { asList } from '../../core/read';

const KEY = 'emoji_recent';
const MOST = 8;

/**
 * The newest first, as they were when the picker opened: a row that changed with each pick would move
 * the others from under the finger. Undefined until they are read.
 */
export function useRecentEmoji() {
  const [recent, setRecent] = useState<readonly string[]>();
  const latest = useRef<readonly string[]>([]);
  useEffect(() => {
    void StorageUtils.getObject<unknown>(KEY).then(stored => {
      latest.current = asList(stored).filter(key => typeof key === 'string');
      setRecent(latest.current);
    });
  }, []);
  const remember = (key: string) => {
    latest.current = [key, ...latest.current.filter(other => other !== key)].slice(0, MOST);
    void StorageUtils.setObject(KEY, latest.current);
  };
  return { recent, remember };
}
