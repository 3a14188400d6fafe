import { StackActions, useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { View } from 'react-native';
import { useGroupStore } from '../../im/groups/groupStore';
import { ActionBar, Button, Input, showToast, useAction } from '../../ui';
import { APPLIED, JOIN_FAILURE, joinFromSquare, roomOf } from './joining';
import { JoinMode, LONGEST_SQUARE_TEXT, type SquareGroupDetail } from './records';

/** The way into a group, as its owner chose it. */
export function JoinBar({ group, fromMatch }: { group: SquareGroupDetail; fromMatch?: boolean }) {
  const navigation = useNavigation();
  const { groupId, joinMode } = group;
  // An application may be accepted while this shows: the list of groups hears of it.
  const isListed = useGroupStore(({ groups }) => groups.some(({ id }) => id === groupId));
  const joined = group.joined || isListed;
  const room = roomOf(groupId, group.groupName);
  const [step, setStep] = useState<'looking' | 'writing' | 'applied'>('looking');
  const [reason, setReason] = useState('');
  const joining = useAction(joinFromSquare, {
    ...JOIN_FAILURE,
    onDone(isMember) {
      setStep(isMember ? 'looking' : 'applied');
      if (!isMember) showToast(APPLIED);
      else if (fromMatch) navigation.dispatch(StackActions.replace('ChatRoom', room));
    },
  });

  function action(): { title: string; onPress?(): void } {
    if (joined) return { title: '进入群聊', onPress: () => navigation.navigate('ChatRoom', room) };
    if (step === 'applied') return { title: '已申请，等待群主审核' };
    if (joinMode === JoinMode.approval) {
      return { title: '申请加入', onPress: () => setStep('writing') };
    }
    if (joinMode === JoinMode.quiz) {
      return {
        title: '答对入群',
        onPress: () => navigation.navigate('GroupSquareQuiz', { groupId }),
      };
    }
    return { title: '加入群聊', onPress: () => joining.run(groupId) };
  }

  if (step !== 'writing' || joined) {
    const button = action();
    return (
      <ActionBar>
        <Button size="large" {...button} disabled={!button.onPress} loading={joining.isBusy} />
      </ActionBar>
    );
  }

  const apply = () => {
    if (reason.trim()) void joining.run(groupId, reason.trim());
  };
  return (
    <ActionBar>
      <View>
        <Input
          autoFocus
          accessibilityLabel="申请理由"
          placeholder="填写申请理由"
          maxLength={LONGEST_SQUARE_TEXT}
          value={reason}
          onChangeText={setReason}
          onSubmitEditing={apply}
        />
        <Button
          size="large"
          title="提交申请"
          disabled={!reason.trim()}
          loading={joining.isBusy}
          onPress={apply}
        />
      </View>
    </ActionBar>
  );
}
