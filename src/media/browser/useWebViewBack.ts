import { useFocusEffect, useNavigation } from '@react-navigation/native';
import { type RefObject, useCallback, useEffect, useEffectEvent, useRef, useState } from 'react';
import { useSidewaysDrags } from '../../core/navigation/useSidewaysDrags';
import { noteOpen } from '../../platform/dialogs/turns';
import type { WebViewHandle, WebViewStep } from '../../platform/pages/webView.types';
import { takeOverBackPress } from '../../platform/screen/backButton';
import { device } from '../../platform/system/device';
import { parseWebViewHistoryMessage } from './history';

/** So many presses within so many milliseconds leave the page, wherever it says that it could go. */
const HURRY = { presses: 5, within: 3000 };

/**
 * Goes back within the page as long as it has somewhere to go, then leaves the screen. The view
 * knows of other documents; of the steps within one, `webViewHistoryScript` tells.
 */
export function useWebViewBack(webView: RefObject<WebViewHandle | null>) {
  const navigation = useNavigation();
  const [page, setPage] = useState({ document: '', viewCanGoBack: false, depth: 0 });
  const canGoBack = page.viewCanGoBack || page.depth > 0;

  const presses = useRef<number[]>([]);

  const goBack = () => {
    const now = Date.now();
    presses.current = [...presses.current.filter(at => now - at < HURRY.within), now];
    // A page can take a step forward for each step back, and would hold the person for ever.
    const isInHurry = presses.current.length >= HURRY.presses;
    if (!isInHurry && webView.current?.leaveFullScreen()) return;
    if (!canGoBack || !webView.current || isInHurry) return navigation.goBack();
    // A view that knows of no step may take none, and the screen must still be left in the end.
    if (!page.viewCanGoBack) setPage({ ...page, depth: page.depth - 1 });
    webView.current.goBack();
  };
  const onBackPress = useEffectEvent(goBack);
  useFocusEffect(useCallback(() => takeOverBackPress(() => onBackPress()), []));

  // A video on the whole screen would lie above what opens next: the screen of a tapped notification,
  // and on an iPhone also a call.
  useEffect(() => noteOpen(() => webView.current?.leaveFullScreen()), [webView]);
  useFocusEffect(
    useCallback(
      () => () => {
        if (device.os === 'ios') webView.current?.leaveFullScreen();
      },
      [webView],
    ),
  );

  // A page may hold a map or a slider.
  useSidewaysDrags();
  // The gesture moves the whole screen away.
  useEffect(() => navigation.setOptions({ gestureEnabled: !canGoBack }), [navigation, canGoBack]);

  return {
    canGoBack,
    goBack,

    /** Whether the message was the script's; any other is the screen's business. */
    onMessage(text: string): boolean {
      const depth = parseWebViewHistoryMessage(text);
      if (depth !== null) setPage(before => ({ ...before, depth }));
      return depth !== null;
    },

    onNavigationStateChange({ url, canGoBack: viewCanGoBack }: WebViewStep): void {
      const [document = ''] = url.split('#');
      setPage(before => ({
        document,
        viewCanGoBack,
        depth: document === before.document ? before.depth : 0,
      }));
    },
  };
}
