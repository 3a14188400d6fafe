import { useState } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import type { EnterpriseMember } from '../../im/organizations/records';
import {
  AppText,
  type AppTheme,
  Avatar,
  Empty,
  ListRow,
  SectionHeader,
  Tag,
  useAppTheme,
  useThemedStyles,
} from '../../ui';
import { Icon } from '../../ui/icons/Icon';
import { invalidate } from '../queries';
import type { Level, LevelContent } from './tree';

interface Props {
  content: LevelContent;
  onDepartment(department: Level): void;
  onMember(member: EnterpriseMember): void;
}

/** One level of the tree: its departments, then its members. */
export function LevelList({ content: { departments, members }, onDepartment, onMember }: Props) {
  const { colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  const [isPulled, setIsPulled] = useState(false);

  const pull = async () => {
    setIsPulled(true);
    await invalidate('departments', 'members');
    setIsPulled(false);
  };
  const heading = (title: string, rows: readonly unknown[]) =>
    rows.length > 0 && (
      <View style={styles.heading}>
        <SectionHeader title={title} />
      </View>
    );

  return (
    <FlatList
      data={members}
      keyExtractor={member => member.id}
      initialNumToRender={20}
      refreshing={isPulled}
      onRefresh={pull}
      contentContainerStyle={styles.content}
      ListEmptyComponent={departments.length === 0 ? <Empty title="暂无内容" /> : undefined}
      ListHeaderComponent={
        <View>
          {heading('部门', departments)}
          {departments.map(({ id, name, memberCount }) => (
            <ListRow
              key={id}
              title={name}
              accessibilityLabel={`部门 ${name}`}
              leading={
                <View style={styles.folder}>
                  <Icon name="folder-outline" color={colors.action.accent} />
                </View>
              }
              trailing={
                <AppText variant="subhead" tone="tertiary">
                  {memberCount}人
                </AppText>
              }
              onPress={() => onDepartment({ id, name })}
            />
          ))}
          {heading('成员', members)}
        </View>
      }
      renderItem={({ item: member }) => {
        const name = member.userNickname || member.name;
        return (
          <ListRow
            title={name}
            subtitle={member.name === name ? undefined : member.name}
            accessibilityLabel={`成员 ${member.name || name}`}
            leading={<Avatar source={{ uri: member.userAvatar }} name={name} size={40} circle />}
            trailing={member.resigned && <Tag tone="quiet" text="已离职" />}
            onPress={() => onMember(member)}
          />
        );
      }}
    />
  );
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    content: { flexGrow: 1 },
    heading: { paddingHorizontal: spacing.space4 },
    folder: { width: 40, alignItems: 'center' },
  });
