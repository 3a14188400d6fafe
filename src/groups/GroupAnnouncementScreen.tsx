import { useNavigation } from '@react-navigation/native';
import { ScrollView, StyleSheet, TextInput, View } from 'react-native';
import type { ScreenProps } from '../core/navigation/routes';
import { useFilledForm } from '../core/query/useFilledForm';
import { LONGEST_ANNOUNCEMENT } from '../core/textLimits';
import { modifyGroup } from '../im/groups/groupCommands';
import {
  AboveKeyboard,
  ActionBar,
  AppText,
  type AppTheme,
  Button,
  Empty,
  Overwritten,
  QueryFallback,
  Screen,
  useAppTheme,
  useThemedStyles,
} from '../ui';
import { useLengthLimit } from '../ui/controls/useLengthLimit';
import { MissingGroup } from './MissingGroup';
import { useGroup, useGroupCommand } from './useGroup';

export function GroupAnnouncementScreen({ groupId }: ScreenProps<'GroupAnnouncement'>) {
  const navigation = useNavigation();
  const { colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  const { group, role, opening } = useGroup(groupId);
  const announcement = group?.announcement ?? '';
  const { form, source, change } = useFilledForm(announcement, text => ({ text }));
  const { limited, leave } = useLengthLimit({
    value: form.text,
    maxLength: LONGEST_ANNOUNCEMENT,
    onChangeText: text => change({ text }),
  });
  const save = useGroupCommand(modifyGroup, '修改群信息失败', {
    onDone: () => navigation.goBack(),
  });
  if (!group) return <MissingGroup opening={opening} />;

  if (role === 'member') {
    // Known from its conversation only, the group may well have one.
    if (group.announcement === undefined && opening.error) return <QueryFallback query={opening} />;
    if (!group.announcement) return <Empty title="暂无群公告" />;
    return (
      <Screen safeArea={false}>
        <ScrollView>
          <AppText selectable style={styles.text}>
            {group.announcement}
          </AppText>
        </ScrollView>
      </Screen>
    );
  }

  const text = form.text.trim();
  const isReplaced = announcement !== source && announcement !== text;
  return (
    <Screen safeArea={false}>
      <AboveKeyboard>
        <TextInput
          multiline
          accessibilityLabel="群公告"
          placeholder="请输入群公告"
          placeholderTextColor={colors.text.tertiary}
          {...limited}
          onBlur={leave}
          style={[styles.text, styles.field]}
        />
        <ActionBar>
          <View>
            <Overwritten lines={isReplaced ? [announcement || '无'] : []} />
            <Button
              size="large"
              title={save.isBusy ? '保存中...' : '保存'}
              loading={save.isBusy}
              disabled={text === ''}
              onPress={() => save.run({ id: groupId, announcement: text })}
            />
          </View>
        </ActionBar>
      </AboveKeyboard>
    </Screen>
  );
}

const createStyles = ({ colors, spacing, typography }: AppTheme) =>
  StyleSheet.create({
    text: { ...typography.body, padding: spacing.space4, color: colors.text.primary },
    field: { flex: 1, textAlignVertical: 'top', outlineWidth: 0, outlineStyle: 'solid' },
  });
