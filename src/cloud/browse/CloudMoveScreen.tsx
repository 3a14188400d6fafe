import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { ScrollView } from 'react-native';
import type { ScreenProps } from '../../core/navigation/routes';
import {
  ActionBar,
  Button,
  GroupedScreen,
  ListRow,
  QueryView,
  SettingsSection,
  showToast,
  useAction,
  useAppTheme,
  useThemedStyles,
} from '../../ui';
import { Icon, type IconName } from '../../ui/icons/Icon';
import { cardStyles } from '../cardStyles';
import type { CloudPlace } from '../cloudDocumentApi';
import { changeCloud, useCloudQuery, useCloudSpaces } from '../queries';
import { listAllNodes, moveTargets } from './moveTargets';

export function CloudMoveScreen({ nodeId, spaceId }: ScreenProps<'CloudMove'>) {
  const navigation = useNavigation();
  const cards = useThemedStyles(cardStyles);
  const spaces = useCloudSpaces();
  const [target, setTarget] = useState<CloudPlace>();
  // A colleague's space isn't listed for whom a folder in it is shared with: its root is not theirs.
  const ownSpace = spaces.data?.find(({ id }) => id === spaceId);
  // The request names only a folder, so without one it means the node's own space.
  const hasRoot = ownSpace !== undefined && target?.spaceId === spaceId;
  const move = useAction(() => changeCloud(api => api.moveNode(nodeId, target?.parentId ?? null)), {
    failureTitle: '移动失败',
    failure: '请稍后重试',
    onDone() {
      showToast('已移动');
      navigation.goBack();
    },
  });

  return (
    <GroupedScreen safeArea={false}>
      <ScrollView contentContainerStyle={cards.column}>
        <SettingsSection title="目标空间">
          <QueryView query={spaces}>
            {all =>
              (ownSpace ? all : [{ id: spaceId, name: '所在空间' }, ...all]).map(({ id, name }) => (
                <TargetRow
                  key={id}
                  icon="folder-open-outline"
                  name={id === spaceId ? `${name}（当前）` : name}
                  isChosen={id === target?.spaceId}
                  onPress={() => setTarget({ spaceId: id, parentId: null })}
                />
              ))
            }
          </QueryView>
        </SettingsSection>
        {target && (
          <Folders nodeId={nodeId} target={target} hasRoot={hasRoot} onChoose={setTarget} />
        )}
      </ScrollView>
      <ActionBar>
        <Button
          title="移动到此处"
          size="large"
          disabled={!hasRoot && !target?.parentId}
          loading={move.isBusy}
          onPress={() => move.run()}
        />
      </ActionBar>
    </GroupedScreen>
  );
}

interface FoldersProps {
  nodeId: string;
  target: CloudPlace;
  hasRoot: boolean;
  onChoose(target: CloudPlace): void;
}

function Folders({ nodeId, target: { spaceId, parentId }, hasRoot, onChoose }: FoldersProps) {
  const folders = useCloudQuery(['moveTargets', spaceId, nodeId], async api =>
    moveTargets(await listAllNodes(api, spaceId), nodeId),
  );
  return (
    <SettingsSection title={hasRoot ? '目标文件夹（可选，留空移动到根目录）' : '目标文件夹'}>
      {hasRoot && (
        <TargetRow
          icon="home-outline"
          name="根目录"
          isChosen={parentId === null}
          onPress={() => onChoose({ spaceId, parentId: null })}
        />
      )}
      {!hasRoot && folders.data?.length === 0 && (
        <ListRow title="暂无文件夹" subtitle="移动到其他空间前，请先在该空间新建文件夹" />
      )}
      <QueryView query={folders}>
        {all =>
          all.map(({ id, name, path }) => (
            <TargetRow
              key={id}
              icon="folder-outline"
              name={name}
              place={path.join(' / ')}
              isChosen={id === parentId}
              onPress={() => onChoose({ spaceId, parentId: id })}
            />
          ))
        }
      </QueryView>
    </SettingsSection>
  );
}

interface TargetRowProps {
  icon: IconName;
  name: string;
  place?: string;
  isChosen: boolean;
  onPress(): void;
}

function TargetRow({ icon, name, place, isChosen, onPress }: TargetRowProps) {
  const { colors } = useAppTheme();
  return (
    <ListRow
      title={name}
      subtitle={place}
      leading={<Icon name={icon} color={isChosen ? colors.action.accent : colors.icon.secondary} />}
      trailing={isChosen && <Icon name="check" size={20} color={colors.action.accent} />}
      selected={isChosen}
      showChevron={false}
      onPress={onPress}
    />
  );
}
