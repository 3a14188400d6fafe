import { useState } from 'react';
import { useHandBack } from '../../../core/navigation/results';
import type { ScreenProps } from '../../../core/navigation/routes';
import { FriendPicker } from '../../../people/FriendPicker';
import { type Person, usePersonaIds } from '../../../people/person';
import { AboveKeyboard, ActionBar, AppText, Button, Empty, Screen } from '../../../ui';

export function CircleVisibilityPickerScreen({
  mode,
  preSelected = [],
}: ScreenProps<'CircleVisibilityPicker'>) {
  const handBack = useHandBack('CircleCompose');
  const personaIds = usePersonaIds();
  // Known by their ids alone, they stay chosen also when the friends can't be loaded.
  const [selected, setSelected] = useState<Person[]>(() =>
    preSelected.map(userId => ({ userId, name: userId })),
  );
  const visibilityUserIds = selected.map(({ userId }) => userId);
  return (
    <Screen safeArea={false}>
      <AboveKeyboard>
        <FriendPicker
          hiddenIds={personaIds}
          empty={<Empty title="暂无好友" />}
          selected={selected}
          onChange={setSelected}
        />
        <ActionBar>
          <AppText tone="secondary">已选 {selected.length} 人</AppText>
          <Button
            size="large"
            title="确定"
            onPress={() => handBack({ visibilityMode: mode, visibilityUserIds })}
          />
        </ActionBar>
      </AboveKeyboard>
    </Screen>
  );
}
