import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import type { TenantApp, WorkbenchApp, WorkbenchGroup } from '../../im/organizations/records';
import {
  AppText,
  type AppTheme,
  besideField,
  confirm,
  IconButton,
  Input,
  ListRow,
  SettingsSection,
  useAppTheme,
  useThemedStyles,
} from '../../ui';
import { Icon } from '../../ui/icons/Icon';
import { AddAppModal } from './AddAppModal';
import { AppGlyph } from './AppGlyph';
import { addApps, removeAt, reorderWorkbenchApps } from './arrangement';
import { DraggableRow } from './DraggableRow';

interface Props {
  group: WorkbenchGroup;
  availableApps: readonly TenantApp[];
  typedName: string;
  onType(name: string): void;
  onSubmit(): void;
  onChangeApps(apps: WorkbenchApp[]): void;
  onDelete(): void;
}

export function EditGroupPage(props: Props) {
  const { group, availableApps, typedName, onType, onSubmit, onChangeApps, onDelete } = props;
  const { colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  const [isDragging, setIsDragging] = useState(false);
  const [isAdding, setIsAdding] = useState(false);

  const askToDelete = async () => {
    const message = `确定删除“${group.name}”吗？`;
    if (await confirm('删除分组', message, { confirmText: '删除', danger: true })) onDelete();
  };

  return (
    <ScrollView contentContainerStyle={styles.page} scrollEnabled={!isDragging} {...besideField}>
      <SettingsSection>
        <View style={styles.name}>
          <Input
            label="分组名称"
            value={typedName}
            onChangeText={onType}
            onEnter={onSubmit}
            error={typedName.trim() ? undefined : '请输入分组名称'}
          />
        </View>
      </SettingsSection>
      <SettingsSection>
        {group.apps.map((app, index) => (
          <DraggableRow
            key={app.id ?? `new ${app.appId}`}
            name={app.appName}
            index={index}
            itemCount={group.apps.length}
            minHeight={58}
            onDragging={setIsDragging}
            onMove={(from, to) => onChangeApps(reorderWorkbenchApps(group.apps, from, to))}
          >
            <View style={styles.remove}>
              <IconButton
                icon="minus-circle"
                size={24}
                color={colors.action.danger}
                accessibilityLabel={`移除${app.appName}`}
                onPress={() => onChangeApps(removeAt(group.apps, index))}
              />
            </View>
            <AppGlyph icon={app.icon} index={index} size={36} />
            <AppText variant="bodyMedium" numberOfLines={1} style={styles.appName}>
              {app.appName}
            </AppText>
          </DraggableRow>
        ))}
        <ListRow
          title="添加更多"
          leading={<Icon name="plus-circle-outline" color={colors.action.accent} />}
          showChevron={false}
          onPress={() => setIsAdding(true)}
        />
      </SettingsSection>
      <SettingsSection>
        <ListRow title="删除分组" danger showChevron={false} onPress={askToDelete} />
      </SettingsSection>
      <AddAppModal
        visible={isAdding}
        availableApps={availableApps}
        selectedAppIds={group.apps.map(app => String(app.appId))}
        onCancel={() => setIsAdding(false)}
        onConfirm={ids => {
          setIsAdding(false);
          onChangeApps(addApps(group.apps, ids, availableApps));
        }}
      />
    </ScrollView>
  );
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    page: { padding: spacing.space4, gap: spacing.space4 },
    // The field keeps a distance below itself.
    name: { padding: spacing.space4, paddingBottom: 0 },
    remove: { paddingHorizontal: 6 },
    appName: { flex: 1, paddingLeft: spacing.space3 },
  });
