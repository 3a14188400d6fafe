import { useState } from 'react';
import { ownUserId } from '../../auth/ownUser';
import { editRemarkName } from '../../im/groups/groupCommands';
import type { GroupMember } from '../../im/groups/groupStore';
import { RowSection, SettingsRow, SwitchRow, TextDialog, useAction } from '../../ui';
import { useGroupCommand } from '../useGroup';
import type { Preferences } from './preferences';

interface Props {
  groupId: string;
  members: readonly GroupMember[];
  preferences: Preferences;
}

export function PersonalSettings({ groupId, members, preferences }: Props) {
  const { tag, isPinned, isMuted } = preferences;
  const ownName = members.find(({ userId }) => userId === ownUserId())?.remarkName ?? '';
  const [dialog, setDialog] = useState<'name' | 'tag'>();
  const close = () => setDialog(undefined);
  const naming = useGroupCommand(editRemarkName, '修改群昵称失败', { onDone: close });
  const tagging = useAction(preferences.setTag, { failure: '保存失败，请重试', onDone: close });
  const pinning = useAction(preferences.setPinned, { failure: '设置失败，请重试' });
  const muting = useAction(preferences.setMuted, { failure: '设置失败，请重试' });
  return (
    <>
      <RowSection>
        <SettingsRow
          label="修改本群昵称"
          value={ownName || '未设置'}
          onPress={() => setDialog('name')}
        />
        <SettingsRow
          label="设置群聊标签"
          value={tag || '未设置'}
          onPress={() => setDialog('tag')}
        />
        <SwitchRow label="置顶聊天" value={isPinned} onValueChange={pinning.run} />
        <SwitchRow label="消息免打扰" value={isMuted} onValueChange={muting.run} />
      </RowSection>
      <TextDialog
        visible={dialog === 'name'}
        title="修改群昵称"
        placeholder="输入我在本群的昵称"
        initialText={ownName}
        maxLength={30}
        submitLabel="保存"
        onClose={close}
        onSubmit={name => naming.run(groupId, name)}
      />
      <TextDialog
        visible={dialog === 'tag'}
        title="设置群聊标签"
        placeholder="输入标签（个人备注）"
        initialText={tag}
        maxLength={20}
        submitLabel="保存"
        onClose={close}
        onSubmit={tagging.run}
      />
    </>
  );
}
