import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import type { WorkbenchGroup } from '../../im/organizations/records';
import {
  AppText,
  type AppTheme,
  IconButton,
  ListRow,
  SettingsSection,
  showToast,
  TextButton,
  TextDialog,
  useThemedStyles,
} from '../../ui';
import { Icon } from '../../ui/icons/Icon';
import { AppGlyph } from './AppGlyph';
import { addGroup, reorderWorkbenchGroups } from './arrangement';

interface Props {
  groups: readonly WorkbenchGroup[];
  onChange(groups: WorkbenchGroup[]): void;
  onEdit(index: number): void;
}

export function GroupsPage({ groups, onChange, onEdit }: Props) {
  const styles = useThemedStyles(createStyles);
  const [isAdding, setIsAdding] = useState(false);
  const arrow = (icon: 'arrow-up' | 'arrow-down', label: string, from: number, to: number) =>
    groups[to] && (
      <IconButton
        icon={icon}
        size={20}
        accessibilityLabel={label}
        onPress={() => onChange(reorderWorkbenchGroups(groups, from, to))}
      />
    );

  return (
    <ScrollView contentContainerStyle={styles.page} keyboardShouldPersistTaps="handled">
      <SettingsSection>
        <ListRow
          title="添加分组"
          leading={<Icon name="plus" />}
          showChevron={false}
          onPress={() => setIsAdding(true)}
        />
      </SettingsSection>
      {groups.map(({ id, name, apps, sortOrder }, index) => (
        <SettingsSection key={id ?? `${name}-${sortOrder}`}>
          <View style={styles.head}>
            <AppText variant="headline" numberOfLines={1} style={styles.name}>
              {name}
            </AppText>
            {arrow('arrow-up', `上移${name}`, index, index - 1)}
            {arrow('arrow-down', `下移${name}`, index, index + 1)}
            <TextButton
              icon="pencil-outline"
              title="编辑"
              accessibilityLabel={`编辑分组${name}`}
              onPress={() => onEdit(index)}
            />
          </View>
          {apps.length > 0 && (
            <View style={styles.tiles}>
              {apps.map((app, place) => (
                <View key={app.id ?? `new ${app.appId}`} style={styles.tile}>
                  <AppGlyph icon={app.icon} index={place} size={50} />
                  <AppText variant="footnote" numberOfLines={1}>
                    {app.appName}
                  </AppText>
                </View>
              ))}
            </View>
          )}
        </SettingsSection>
      ))}
      <TextDialog
        visible={isAdding}
        title="新建分组"
        placeholder="请输入分组名称"
        onClose={() => setIsAdding(false)}
        onSubmit={name => {
          if (!name) return showToast('请输入分组名称');
          setIsAdding(false);
          onChange(addGroup(groups, name));
        }}
      />
    </ScrollView>
  );
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    page: { padding: spacing.space4, gap: 10 },
    head: {
      flexDirection: 'row',
      alignItems: 'center',
      minHeight: 56,
      paddingLeft: spacing.space4,
      paddingRight: spacing.space2,
    },
    name: { flex: 1 },
    tiles: { flexDirection: 'row', flexWrap: 'wrap', rowGap: 20, paddingBottom: spacing.space4 },
    tile: {
      width: '25%',
      alignItems: 'center',
      gap: spacing.space2,
      paddingHorizontal: spacing.space1,
    },
  });
