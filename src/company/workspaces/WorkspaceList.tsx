import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { ActivityIndicator, ScrollView, StyleSheet, View } from 'react-native';
import { useAuthStore } from '../../auth/authStore';
import { switchToPersonal } from '../../auth/workspace/workspace';
import {
  AppText,
  type AppTheme,
  Button,
  ListRow,
  LoadFailure,
  RowSection,
  SectionHeader,
  SettingsSection,
  showToast,
  useAction,
  useAppTheme,
  useIsOpen,
  useThemedStyles,
} from '../../ui';
import { Icon } from '../../ui/icons/Icon';
import type { Workspace } from './workspaces';

interface Props {
  workspaces: readonly Workspace[];
  /** Given when the list may lack some. */
  onRetry: (() => void) | undefined;
  onCreate(): void;
}

export function WorkspaceList({ workspaces, onRetry, onCreate }: Props) {
  const navigation = useNavigation();
  const { colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  const isInCompany = useAuthStore(state => state.workspace.companyId !== null);
  const isOpen = useIsOpen();
  const [target, setTarget] = useState('');
  const switching = useAction(
    async ({ key, name, enter }: Workspace) => {
      setTarget(key);
      await enter();
      // Elsewhere in the app it would change what is on the screen without a word.
      if (!isOpen()) showToast(`已切换到「${name}」`);
    },
    { failureTitle: '切换失败', failure: '请重试', onDone: () => navigation.goBack() },
  );

  const personal = {
    key: 'personal',
    name: '个人',
    isCurrent: !isInCompany,
    enter: switchToPersonal,
  };
  const row = (workspace: Workspace) => {
    const isTarget = switching.isBusy && target === workspace.key;
    return {
      title: workspace.name,
      onPress: workspace.isCurrent ? undefined : () => switching.run(workspace),
      disabled: isTarget,
      showChevron: !workspace.isCurrent && !isTarget,
      trailing: isTarget ? (
        <ActivityIndicator size="small" color={colors.icon.secondary} />
      ) : (
        workspace.isCurrent && <Icon name="check" color={colors.action.accent} />
      ),
    };
  };

  return (
    <ScrollView contentContainerStyle={styles.page}>
      <SettingsSection>
        <View style={styles.intro}>
          <View style={styles.introTexts}>
            <AppText variant="headline">我的企业</AppText>
            <AppText variant="subhead" tone="secondary">
              选择企业以切换当前工作空间，或开通新的企业服务。
            </AppText>
          </View>
          <Button title="开通企业" size="small" onPress={onCreate} />
        </View>
      </SettingsSection>
      <View>
        <View style={styles.heading}>
          <SectionHeader
            title="企业列表"
            action={
              <AppText variant="subhead" tone="tertiary">
                {workspaces.length} 个企业
              </AppText>
            }
          />
        </View>
        <RowSection leadingWidth={24}>
          <ListRow
            {...row(personal)}
            subtitle={personal.isCurrent ? '当前个人空间' : '点击切换个人空间'}
            accessibilityLabel={personal.isCurrent ? '个人，当前个人空间' : '切换到个人'}
            leading={<Icon name="account-outline" color={colors.icon.secondary} />}
          />
          {workspaces.map(workspace => (
            <ListRow
              key={workspace.key}
              {...row(workspace)}
              subtitle={workspace.isCurrent ? '当前企业' : '点击切换企业'}
              accessibilityLabel={
                workspace.isCurrent ? `${workspace.name}，当前企业` : `切换到 ${workspace.name}`
              }
              leading={<Icon name="office-building-outline" color={colors.icon.secondary} />}
            />
          ))}
        </RowSection>
      </View>
      {onRetry && <LoadFailure onRetry={onRetry} />}
    </ScrollView>
  );
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    page: { padding: spacing.space4, gap: spacing.space2 },
    intro: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.space3,
      padding: spacing.space4,
    },
    introTexts: { flex: 1, gap: spacing.space1 },
    heading: { paddingHorizontal: spacing.space4 },
  });
