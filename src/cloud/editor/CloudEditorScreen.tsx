import { StackActions, useNavigation } from '@react-navigation/native';
import { useStore } from 'zustand';
import { explain, isRefusal } from '../../core/errors';
import type { ScreenProps } from '../../core/navigation/routes';
import { showAlert } from '../../platform/dialogs/alert';
import { AboveKeyboard, BackButton, Screen, ScreenHeader, useAction } from '../../ui';
import { CloudDocumentHtmlPreview } from '../document/CloudDocumentHtmlPreview';
import { NotOpenYet } from '../document/NotOpenYet';
import { findUnsupportedUmoTypes } from '../document/umo';
import { useCloudTenant } from '../store';
import { CloudEditorWebView } from './CloudEditorWebView';
import { EditorBanner } from './EditorBanner';
import { EditorHeader } from './EditorHeader';
import type { EditorMode } from './editorState';
import { useEditorSession } from './useEditorSession';

type Props = ScreenProps<'CloudEditor'>;

export function CloudEditorScreen(props: Props) {
  const tenantId = useCloudTenant();
  return <Editor key={`${tenantId} ${props.nodeId}`} tenantId={tenantId} {...props} />;
}

function Editor({
  tenantId,
  nodeId,
  spaceId,
  parentId = null,
}: Props & { tenantId: string | null }) {
  const navigation = useNavigation();
  const place = spaceId ? { spaceId, parentId } : undefined;
  const { session, page } = useEditorSession(tenantId, nodeId, place);
  const { document, loadError, stranded = [] } = useStore(session.store);
  const copy = useAction(() => session.saveAsCopy(), {
    failureTitle: '错误',
    failure: '创建副本失败',
    onDone: ({ id, spaceId, parentId }) =>
      navigation.dispatch(StackActions.replace('CloudEditor', { nodeId: id, spaceId, parentId })),
  });

  const bannerWithCopy = (text: string, onDismiss?: () => void) => (
    <EditorBanner
      icon="alert-outline"
      text={text}
      action="另存为副本"
      isWarning
      isBusy={copy.isBusy}
      onAction={() => copy.run()}
      onDismiss={onDismiss}
    />
  );

  if (!document) {
    const otherwise = isRefusal(loadError)
      ? '文档不存在，或无权查看'
      : '文档加载失败，请检查网络设置';
    return (
      <Screen safeArea={false}>
        <ScreenHeader title="云文档" left={<BackButton />} />
        {stranded.length > 0 && bannerWithCopy('发现未保存的草稿', session.dismissDraft)}
        <NotOpenYet
          failure={loadError ? explain(loadError, otherwise) : undefined}
          onRetry={() => session.load()}
        />
      </Screen>
    );
  }

  const chooseMode = (mode: EditorMode) => {
    const unsupported = mode === 'edit' ? findUnsupportedUmoTypes(document.contentJson) : [];
    if (unsupported.length === 0) return void session.chooseMode(mode);
    showAlert(
      '暂不支持移动端编辑',
      `文档包含移动端编辑器尚未支持的 Umo 内容：${unsupported.join('、')}。为避免保存时丢失内容，请在桌面端编辑。`,
    );
  };
  const giveUpEditing = () => {
    showAlert('暂不支持移动端编辑', '编辑器无法打开这篇文档，请稍后重试或在桌面端编辑。');
    void session.chooseMode('preview');
  };

  return (
    <Screen safeArea={false}>
      <EditorHeader
        document={document}
        onRename={session.rename}
        onSave={() => session.save()}
        onMode={chooseMode}
      />
      {!!document.refusal && bannerWithCopy(document.refusal)}
      {document.offered.length > 0 && (
        <EditorBanner
          icon="content-save-outline"
          text="发现未保存的草稿"
          action="恢复"
          onAction={() => session.restoreDraft()}
          onDismiss={session.dismissDraft}
        />
      )}
      <AboveKeyboard>
        {document.mode === 'edit' ? (
          <CloudEditorWebView
            ref={page}
            editable={!document.hasConflict}
            contentJson={document.contentJson}
            onChange={session.edit}
            onError={giveUpEditing}
          />
        ) : (
          <CloudDocumentHtmlPreview html={document.previewHtml || '<p>暂无内容</p>'} />
        )}
      </AboveKeyboard>
    </Screen>
  );
}
