import { useNavigation } from '@react-navigation/native';
import { type ReactElement, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { refreshCompanies } from '../../auth/workspace/workspace';
import { useTCPConnection } from '../../im/connection/coordinator';
import { FriendPicker } from '../../people/FriendPicker';
import { type Person, usePersonaIds } from '../../people/person';
import { useWaitingNote } from '../../people/useWaitingNote';
import { showAlert } from '../../platform/dialogs/alert';
import {
  AboveKeyboard,
  ActionBar,
  AppText,
  type AppTheme,
  Button,
  Empty,
  PageSpinner,
  Screen,
  showToast,
  useAction,
  useAppTheme,
  useIsOpen,
  useThemedStyles,
} from '../../ui';
import { Icon } from '../../ui/icons/Icon';
import { describeFailures, type Outcome } from './invitations';

interface Props {
  caption: string;
  companyName: string;
  empty: ReactElement;
  /** Gets the friends in the order in which they were ticked. */
  invite(userIds: string[]): Promise<Outcome>;
  /** At least one was invited. When nobody was, the screen stays as it is. */
  onSent(count: number): void;
}

export function FriendInvitePicker({ caption, companyName, empty, invite, onSent }: Props) {
  const { colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  const isOpen = useIsOpen();
  const personaIds = usePersonaIds();
  const [selected, setSelected] = useState<Person[]>([]);
  useTCPConnection();
  // The cards name the company as it is called by now.
  useEffect(() => void refreshCompanies(), []);

  const sending = useAction(
    async () => {
      const { sent, failures } = await invite(selected.map(({ userId }) => userId));
      if (sent > 0 && isOpen()) onSent(sent);
      if (failures.length === 0) return;
      if (sent > 0 || isOpen()) showAlert('', describeFailures(failures));
      else showToast(describeFailures(failures));
    },
    { failure: '发送失败' },
  );
  const note = useWaitingNote(sending.isBusy);

  return (
    <Screen safeArea={false}>
      <View style={styles.company}>
        <Icon name="office-building-outline" color={colors.icon.secondary} />
        <View style={styles.names}>
          <AppText variant="caption" tone="tertiary">
            {caption}
          </AppText>
          <AppText variant="bodyMedium" numberOfLines={1}>
            {companyName}
          </AppText>
        </View>
      </View>
      <AboveKeyboard>
        <FriendPicker
          hiddenIds={personaIds}
          selected={selected}
          onChange={setSelected}
          empty={empty}
          loading={<PageSpinner text="正在加载好友列表..." />}
          spokenBefore="选择好友："
        />
        <ActionBar>
          <AppText tone="secondary" aria-live="polite">
            {note ?? `已选择 ${selected.length} 人`}
          </AppText>
          <Button
            title="确认邀请"
            disabled={selected.length === 0}
            loading={sending.isBusy}
            onPress={() => sending.run()}
          />
        </ActionBar>
      </AboveKeyboard>
    </Screen>
  );
}

/** In place of the picker, for somebody who is in no company. */
export function NoCompany() {
  const navigation = useNavigation();
  return (
    <Screen safeArea={false}>
      <Empty
        title="未获取到当前企业"
        description="请先切换到企业工作空间后邀请。"
        imageSize={88}
        buttonText="去切换"
        onButtonPress={() => navigation.navigate('Company')}
      />
    </Screen>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    company: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.space3,
      marginHorizontal: spacing.space4,
      marginBottom: spacing.space3,
      padding: spacing.space3,
      borderRadius: radii.lg,
      backgroundColor: colors.background.subtle,
    },
    names: { flex: 1 },
  });
