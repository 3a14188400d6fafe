import { useRoute } from '@react-navigation/native';
import { useEffect, useEffectEvent, useRef } from 'react';

/** For a screen that notifications lead to: whoever taps one while it is in front wants to see what is new. */
export function useOpenedAgain(showNews: () => void): void {
  const { params } = useRoute();
  const opened = useRef(params);
  const show = useEffectEvent(showNews);
  useEffect(() => {
    if (params !== opened.current) show();
    opened.current = params;
  }, [params]);
}
