import { useState } from 'react';
import { ScrollView } from 'react-native';
import { AppText, BottomSheet, Button, useAction } from '../../../ui';
import { spacing } from '../../../ui/theme/theme';
import { isComplete, type MeetProfile, NO_PROFILE, saveMeetProfile } from '../../meet/meetProfile';
import { ProfileFields } from '../../meet/ProfileFields';
import { Mistake } from './Mistake';

interface Props {
  visible: boolean;
  onClose(): void;
  /** The signed-in user has the stored profile by then. */
  onSaved(stored: MeetProfile): void;
}

export const ProfileSetupSheet = ({ visible, onClose, onSaved }: Props) => (
  <BottomSheet visible={visible} title="设置生日" onClose={onClose}>
    <SetupForm onSaved={onSaved} />
  </BottomSheet>
);

/** It lives while the sheet is open, and so begins blank each time. */
function SetupForm({ onSaved }: Pick<Props, 'onSaved'>) {
  const [profile, setProfile] = useState(NO_PROFILE);
  const [error, setError] = useState<string>();
  const saving = useAction(saveMeetProfile, {
    failure: '保存失败，请稍后重试',
    onFailure: setError,
    onDone: stored => onSaved(stored),
  });
  const save = () => {
    setError(undefined);
    void saving.run(profile);
  };
  return (
    <ScrollView
      contentContainerStyle={{ gap: spacing.space4, padding: spacing.space4, paddingTop: 0 }}
    >
      <AppText variant="subhead" tone="secondary">
        为本群匹配相同年龄层的用户。资料与奇遇共用，只能设置 1 次且不可修改。
      </AppText>
      <ProfileFields
        labels={{ gender: '性别', birthday: '出生日期' }}
        value={profile}
        onChange={setProfile}
      />
      {error && <Mistake text={error} />}
      <Button
        size="large"
        title="保存"
        accessibilityLabel="保存生日"
        disabled={!isComplete(profile)}
        loading={saving.isBusy}
        onPress={save}
      />
    </ScrollView>
  );
}
