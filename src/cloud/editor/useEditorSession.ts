import { useNavigation } from '@react-navigation/native';
import { useEffect, useRef, useState } from 'react';
import { ownUserId } from '../../auth/ownUser';
import { useRefetchOnFocus } from '../../core/query/useRefetchOnFocus';
import { appActivity } from '../../platform/system/activity';
import { showToast } from '../../ui';
import { type CloudPlace, cloudApiOf } from '../cloudDocumentApi';
import { subscribeCloudDocumentAiUpdate } from './aiUpdates';
import type { CloudEditorHandle } from './CloudEditorWebView';
import { cloudDraftKey } from './drafts';
import { EditorSession } from './editorSession';

/** Keeps a document open as long as the screen is. `page` goes to the editor's view. */
export function useEditorSession(tenantId: string | null, nodeId: string, place?: CloudPlace) {
  const navigation = useNavigation();
  const page = useRef<CloudEditorHandle>(null);
  const [session] = useState(
    () =>
      new EditorSession({
        nodeId,
        place,
        draftKey: cloudDraftKey(tenantId, ownUserId(), nodeId),
        api: cloudApiOf(tenantId),
        readPage: async () => page.current?.getContent(),
        tell: showToast,
      }),
  );

  useEffect(() => session.open(), [session]);
  useRefetchOnFocus({ refetch: () => session.refresh() });
  useEffect(
    () => subscribeCloudDocumentAiUpdate(update => session.takeAiUpdate(update)),
    [session],
  );

  // The last keys must reach the draft before the page goes, or the app may. A browser that reloads
  // waits for no answer.
  useEffect(() => appActivity.subscribe(() => page.current?.deliver()), []);
  useEffect(
    () =>
      navigation.addListener('beforeRemove', event => {
        if (!page.current?.isBehind) return;
        event.preventDefault();
        void session.catchUp().then(() => navigation.dispatch(event.data.action));
      }),
    [navigation, session],
  );

  return { session, page };
}
