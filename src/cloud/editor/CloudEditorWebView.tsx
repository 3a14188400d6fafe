import { type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { logWarn } from '../../core/log';
import { openCardUrl } from '../../core/navigation/navigation';
import { HtmlView } from '../../platform/pages/htmlView';
import type { HtmlViewHandle } from '../../platform/pages/htmlView.types';
import { type AppTheme, showToast, useAppTheme, useThemedStyles } from '../../ui';
import { documentStyleSheet } from '../document/styleSheet';
import type { UmoDocument } from '../document/umo';
import { PageBridge, type PageListener } from './pageBridge';
import { EditorToolbar } from './toolbar/EditorToolbar';

export type CloudEditorHandle = Pick<PageBridge, 'getContent' | 'isBehind' | 'deliver'>;

interface Props {
  ref?: Ref<CloudEditorHandle>;
  editable: boolean;
  /** Another one than was last reported replaces what the page shows. */
  contentJson: UmoDocument;
  /** Some moments after a change; `getContent` and `deliver` bring it at once. */
  onChange?(contentJson: UmoDocument): void;
  /** The document is to be seen. */
  onLoad?(): void;
  onError(): void;
}

/** A document in the editor page, with the toolbar while it may be changed. */
export function CloudEditorWebView({ ref, editable, contentJson, ...owner }: Props) {
  const { name, colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  const view = useRef<HtmlViewHandle>(null);
  const [html, setHtml] = useState<string>();
  const [isShown, setIsShown] = useState(false);

  const listening: PageListener = {
    onChange: content => owner.onChange?.(content),
    onShown() {
      setIsShown(true);
      owner.onLoad?.();
    },
    onRefused: owner.onError,
    onLimit: reason => showToast(`${reason}，未写入文档`),
    onLink: openCardUrl,
  };
  const listener = useRef(listening);
  useEffect(() => {
    listener.current = listening;
  });
  const [bridge] = useState(
    () =>
      new PageBridge(
        text => view.current?.post(text),
        () => listener.current,
      ),
  );

  useImperativeHandle(ref, () => bridge, [bridge]);
  useEffect(() => {
    import('editor-page').then(
      page => setHtml(page.default),
      error => {
        logWarn('[CloudEditorWebView] the page did not load', error);
        listener.current.onRefused();
      },
    );
    return () => {
      // Not only the way back ends it: a change of company does, in the midst of typing.
      bridge.deliver();
      bridge.forgetQuestions();
    };
  }, [bridge]);
  useEffect(() => {
    bridge.configure(editable, `${documentStyleSheet(colors)} html { color-scheme: ${name}; }`);
  }, [bridge, editable, colors, name]);
  useEffect(() => bridge.show(contentJson), [bridge, contentJson]);

  return (
    <View style={styles.editor}>
      {editable && <EditorToolbar editor={bridge} />}
      {/* A page without its colours would flash white in the dark. */}
      <View style={[styles.page, !isShown && styles.hidden]}>
        {html && <HtmlView ref={view} title="文档" html={html} onMessage={bridge.receive} />}
      </View>
    </View>
  );
}

const createStyles = ({ colors }: AppTheme) =>
  StyleSheet.create({
    editor: { flex: 1, backgroundColor: colors.surface.primary },
    page: { flex: 1 },
    hidden: { opacity: 0 },
  });
