import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { ScreenProps } from '../../core/navigation/routes';
import {
  type AppTheme,
  BackButton,
  Empty,
  GroupedScreen,
  IconButton,
  ListRow,
  QueryList,
  ScreenHeader,
  SettingsSection,
  showToast,
  TextDialog,
  useAction,
  useAppTheme,
  useThemedStyles,
} from '../../ui';
import { Icon } from '../../ui/icons/Icon';
import { cardStyles } from '../cardStyles';
import { LONGEST_NAME } from '../files/limits';
import type { CloudSpaceKind } from '../kinds';
import { changeCloud, useCloudQuery } from '../queries';
import { createSpace, listSpaces, SPACE_LOOKS, type SpaceEntry } from './spaceKinds';

export function CloudSpaceListScreen({ kind }: ScreenProps<'CloudSpaceList'>) {
  const cards = useThemedStyles(cardStyles);
  const { title } = SPACE_LOOKS[kind];
  const placeholder = `请输入${title}名称`;
  const entries = useCloudQuery(['spaces', kind], api => listSpaces(api, kind));
  const [isAsking, setIsAsking] = useState(false);
  const create = useAction(
    (name: string) => changeCloud<unknown>(api => createSpace(api, kind, name)),
    { failureTitle: '创建失败', failure: '请稍后重试', onDone: () => setIsAsking(false) },
  );
  // There is only one personal space, and the server names it.
  const isPersonal = kind === 'personal';

  return (
    <GroupedScreen safeArea={false}>
      <ScreenHeader
        title={title}
        left={<BackButton />}
        right={
          (!isPersonal || entries.data?.length === 0) && (
            <IconButton
              icon="plus"
              accessibilityLabel="创建空间"
              onPress={() => (isPersonal ? create.run('') : setIsAsking(true))}
            />
          )
        }
      />
      <QueryList
        query={entries}
        keyOf={entry => entry.id}
        renderItem={entry => <SpaceCard kind={kind} entry={entry} />}
        empty={<Empty title={`暂无${title}`} />}
        contentStyle={cards.column}
      />
      <TextDialog
        visible={isAsking}
        title={`创建${title}`}
        placeholder={placeholder}
        maxLength={LONGEST_NAME}
        submitLabel="创建"
        onClose={() => setIsAsking(false)}
        onSubmit={name => (name ? create.run(name) : showToast(placeholder))}
      />
    </GroupedScreen>
  );
}

function SpaceCard({ kind, entry }: { kind: CloudSpaceKind; entry: SpaceEntry }) {
  const navigation = useNavigation();
  const { colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  const { id, spaceId, name } = entry;
  const isKnowledge = kind === 'knowledge';
  const mode = isKnowledge ? 'knowledge' : 'space';
  return (
    <SettingsSection>
      <View style={styles.card}>
        <View style={styles.entry}>
          <ListRow
            title={name}
            leading={<Icon name={SPACE_LOOKS[kind].icon} color={colors.action.accent} />}
            onPress={() =>
              navigation.navigate('CloudNodeList', { spaceId, parentId: null, title: name, mode })
            }
          />
        </View>
        <IconButton
          icon="share-variant-outline"
          size={20}
          color={colors.icon.secondary}
          accessibilityLabel={`分享${name}`}
          onPress={() =>
            navigation.navigate('CloudShare', {
              nodeId: spaceId,
              resourceId: id,
              resourceType: isKnowledge ? 'KNOWLEDGE' : 'SPACE',
              resourceName: name,
            })
          }
        />
      </View>
    </SettingsSection>
  );
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    card: { flexDirection: 'row', alignItems: 'center', paddingRight: spacing.space2 },
    entry: { flex: 1 },
  });
