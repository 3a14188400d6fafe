/** One folder, or the recent, favourite or deleted nodes. */
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { ScreenProps } from '../../core/navigation/routes';
import {
  type AppTheme,
  BackButton,
  Button,
  choose,
  Empty,
  IconButton,
  Loading,
  QueryList,
  Screen,
  ScreenHeader,
  showToast,
  TextDialog,
  useAction,
  useThemedStyles,
} from '../../ui';
import type { CloudPlace } from '../cloudDocumentApi';
import { LONGEST_NAME } from '../files/limits';
import { pickCloudFiles, pickCloudMedia } from '../files/transfer';
import { UploadButton } from '../files/UploadButton';
import type { CloudListMode } from '../kinds';
import {
  FOLDER_PAGE,
  type NodeSource,
  useCloudList,
  useCreateCloudDocument,
  useCreateCloudFolder,
} from '../queries';
import { CloudNodeRow } from './CloudNodeRow';
import { useNodeMenu } from './useNodeMenu';
import { useOpenNode } from './useOpenNode';

const MODES: Record<CloudListMode, { source: NodeSource; empty: string }> = {
  space: { source: 'search', empty: '暂无文件' },
  knowledge: { source: 'search', empty: '暂无文件' },
  recent: { source: 'recent', empty: '暂无最近访问' },
  favorites: { source: 'favorites', empty: '暂无收藏' },
  recycle: { source: 'recycleBin', empty: '回收站为空' },
};

export function CloudNodeListScreen({ title, mode, ...place }: ScreenProps<'CloudNodeList'>) {
  const { source, empty } = MODES[mode];
  const isFolder = source === 'search';
  const nodes = useCloudList(
    source,
    isFolder ? { ...place, pageSize: FOLDER_PAGE } : { pageSize: 50 },
  );
  const { openNode, mediaPreview } = useOpenNode();
  const { openMenu, isForwarding } = useNodeMenu(mode);

  return (
    <Screen safeArea={false}>
      <ScreenHeader title={title} left={<BackButton />} />
      {isFolder && <FolderTools place={place} />}
      <QueryList
        query={nodes}
        keyOf={node => node.id}
        renderItem={node => (
          <CloudNodeRow
            node={node}
            onPress={mode === 'recycle' ? undefined : openNode}
            onMore={openMenu}
          />
        )}
        empty={<Empty title={empty} />}
      />
      {mediaPreview}
      <Loading visible={isForwarding} />
    </Screen>
  );
}

const NEW_NODES = { FOLDER: '文件夹', DOCUMENT: '文档' };

function FolderTools({ place }: { place: CloudPlace }) {
  const navigation = useNavigation();
  const styles = useThemedStyles(createStyles);
  const [nodeType, setNodeType] = useState<keyof typeof NEW_NODES>('DOCUMENT');
  const [isAsking, setIsAsking] = useState(false);
  const placeholder = `请输入${NEW_NODES[nodeType]}名称`;
  const ask = (type: typeof nodeType) => {
    setNodeType(type);
    setIsAsking(true);
  };
  const folder = useCreateCloudFolder();
  const document = useCreateCloudDocument();
  const create = useAction(
    (name: string) =>
      nodeType === 'FOLDER'
        ? folder.mutateAsync({ ...place, name, nodeType })
        : document.mutateAsync({ ...place, name }),
    {
      failureTitle: '错误',
      failure: '创建失败',
      onDone({ id: nodeId, spaceId, parentId }) {
        setIsAsking(false);
        if (nodeType !== 'DOCUMENT') return;
        navigation.navigate('CloudEditor', { nodeId, spaceId, parentId });
      },
    },
  );

  return (
    <View style={styles.tools}>
      <IconButton
        icon="magnify"
        size={24}
        accessibilityLabel="搜索"
        onPress={() => navigation.navigate('CloudSearchResult', {})}
      />
      <UploadButton pick={pickFromEither} target={() => place} />
      <IconButton
        icon="folder-plus-outline"
        size={24}
        accessibilityLabel="新建文件夹"
        onPress={() => ask('FOLDER')}
      />
      <Button
        title="新建文档"
        size="small"
        containerStyle={styles.main}
        onPress={() => ask('DOCUMENT')}
      />
      <TextDialog
        visible={isAsking}
        title={`新建${NEW_NODES[nodeType]}`}
        placeholder={placeholder}
        maxLength={LONGEST_NAME}
        submitLabel="创建"
        onClose={() => setIsAsking(false)}
        onSubmit={name => (name ? create.run(name) : showToast(placeholder))}
      />
    </View>
  );
}

async function pickFromEither() {
  const pick = await choose('选择上传方式', [
    { value: pickCloudMedia, label: '拍照或从相册选择', icon: 'image-outline' },
    { value: pickCloudFiles, label: '从文件选择', icon: 'folder-open-outline' },
  ]);
  return pick?.() ?? [];
}

const createStyles = ({ colors, spacing }: AppTheme) =>
  StyleSheet.create({
    tools: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.space1,
      paddingLeft: spacing.space2,
      paddingRight: spacing.space4,
      paddingBottom: spacing.space2,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.border.default,
    },
    main: { marginLeft: 'auto' },
  });
