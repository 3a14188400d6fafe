import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import type { WorkbenchGroup } from '../../im/organizations/records';
import { AppText, type AppTheme, SettingsSection, useThemedStyles } from '../../ui';
import { reorderWorkbenchGroups } from './arrangement';
import { DraggableRow } from './DraggableRow';

/** A group that the server hasn't numbered has nothing else by which its row could follow it. */
export type SortedGroup = WorkbenchGroup & { key: number };

interface Props {
  groups: readonly SortedGroup[];
  onChange(groups: SortedGroup[]): void;
}

export function GroupSortPage({ groups, onChange }: Props) {
  const styles = useThemedStyles(createStyles);
  const [isDragging, setIsDragging] = useState(false);
  return (
    <ScrollView contentContainerStyle={styles.page} scrollEnabled={!isDragging}>
      <SettingsSection>
        {groups.map(({ key, name, apps }, index) => (
          <DraggableRow
            key={key}
            name={name}
            index={index}
            itemCount={groups.length}
            minHeight={76}
            onDragging={setIsDragging}
            onMove={(from, to) => onChange(reorderWorkbenchGroups(groups, from, to))}
          >
            <View style={styles.texts}>
              <AppText variant="bodyMedium" numberOfLines={1}>
                {name}
              </AppText>
              {apps.length > 0 && (
                <AppText variant="subhead" tone="tertiary" numberOfLines={1}>
                  {apps.map(app => app.appName).join('、')}
                </AppText>
              )}
            </View>
          </DraggableRow>
        ))}
      </SettingsSection>
    </ScrollView>
  );
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    page: { padding: spacing.space4 },
    texts: { flex: 1, gap: spacing.space1, paddingLeft: spacing.space4 },
  });
