import { CommonActions, StackActions, useNavigation } from '@react-navigation/native';
import { useEffect, useEffectEvent, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import type { MatchedUser } from '../../im/groups/groupApi';
import { findGroup } from '../../im/groups/groupStore';
import { showAlert } from '../../platform/dialogs/alert';
import { keepAwake } from '../../platform/screen/keepAwake';
import { appActivity } from '../../platform/system/activity';
import { AppText, type AppTheme, Button, Screen, useThemedStyles } from '../../ui';
import { CodeBoxes } from './CodeBoxes';
import { type MatchEvent, startMatching } from './matching';
import { Radar } from './Radar';

const NO_DIGITS = ['', '', '', ''];

export function FaceToFaceGroupScreen() {
  const navigation = useNavigation();
  const styles = useThemedStyles(createStyles);
  /** Each edit makes a new list, and with it a new attempt once all four are there. */
  const [digits, setDigits] = useState<readonly string[]>(NO_DIGITS);
  /** Who has been found; undefined while the code is being entered. */
  const [users, setUsers] = useState<readonly MatchedUser[]>();

  const cancel = () => {
    setDigits(NO_DIGITS);
    setUsers(undefined);
  };

  const onEvent = useEffectEvent((event: MatchEvent) => {
    setUsers(event.kind === 'waiting' ? event.users : undefined);
    if (event.kind === 'failed') showAlert('加入失败', '网络异常，请重试');
    if (event.kind === 'timedOut') showAlert('匹配超时', '未找到匹配的好友，请重试');
    if (event.kind === 'created') {
      const name = findGroup(event.groupId)?.groupName ?? '群聊';
      const picker = navigation.getState()?.routes.find(route => route.name === 'GroupCreate');
      navigation.dispatch(
        StackActions.replace('ChatRoom', { sessionId: event.groupId, name, isGroup: true }),
      );
      // The picker that led here has nothing more to do.
      if (picker) navigation.dispatch({ ...CommonActions.goBack(), source: picker.key });
    }
  });
  useEffect(
    () =>
      digits.includes('') ? undefined : startMatching(digits.join(''), event => onEvent(event)),
    [digits],
  );

  // Nobody touches it meanwhile, and a phone that locks itself has left the others.
  const isWaiting = users !== undefined;
  useEffect(() => (isWaiting ? keepAwake('faceToFace') : undefined), [isWaiting]);

  const onBackground = useEffectEvent(cancel);
  useEffect(() => appActivity.subscribe(state => state === 'background' && onBackground()), []);

  return (
    <Screen safeArea={false}>
      <ScrollView contentContainerStyle={styles.content} keyboardShouldPersistTaps="handled">
        <AppText tone="secondary">{users ? '当前数字码' : '输入 4 位数字码'}</AppText>
        <CodeBoxes digits={digits} isLocked={users !== undefined} onChange={setDigits} />
        <Radar users={users ?? []} isSearching={users?.length === 0} />
        <AppText variant="subhead" tone="tertiary" aria-live="polite">
          {statusLine(users)}
        </AppText>
        <View style={styles.end}>
          {users && <Button title="取消" type="secondary" onPress={cancel} />}
        </View>
      </ScrollView>
    </Screen>
  );
}

function statusLine(users: readonly MatchedUser[] | undefined): string {
  if (!users) return '输入数字码后自动开始匹配';
  return users.length === 0 ? '等待附近好友加入...' : `已发现 ${users.length} 个好友`;
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    content: {
      flexGrow: 1,
      alignItems: 'center',
      gap: spacing.space4,
      paddingVertical: spacing.space8,
    },
    end: { flex: 1, justifyContent: 'flex-end', minHeight: 44 },
  });
