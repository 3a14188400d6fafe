import { useFocusEffect, useNavigation } from '@react-navigation/native';
import { type RefObject, useCallback, useEffect, useEffectEvent, useState } from 'react';
import type { WebViewHandle } from '../../platform/pages/webView.types';
import { takeOverBackPress } from '../../platform/screen/backButton';

/** Goes back within the page as long as it has somewhere to go, then leaves the screen. */
export function useWebViewBack(webView: RefObject<WebViewHandle | null>) {
  const navigation = useNavigation();
  const [canGoBack, setCanGoBack] = useState(false);

  const goBack = () => {
    if (canGoBack && webView.current) webView.current.goBack();
    else navigation.goBack();
  };
  const onBackPress = useEffectEvent(goBack);
  useFocusEffect(useCallback(() => takeOverBackPress(() => onBackPress()), []));

  // The gesture moves the whole screen away.
  useEffect(() => navigation.setOptions({ gestureEnabled: !canGoBack }), [navigation, canGoBack]);

  return { canGoBack, goBack, setCanGoBack };
}
