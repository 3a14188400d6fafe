import { useState } from 'react';
import { View } from 'react-native';
import { AppText, BottomSheet, Button, useAction } from '../../../ui';
import { spacing } from '../../../ui/theme/theme';
import { NO_PROFILE, saveMeetProfile } from '../../meet/meetProfile';
import { ProfileFields } from '../../meet/ProfileFields';

interface Props {
  visible: boolean;
  onClose(): void;
  /** The signed-in user has the stored profile by then. */
  onSaved(): void;
}

export const ProfileSetupSheet = ({ visible, onClose, onSaved }: Props) => (
  <BottomSheet visible={visible} title="设置生日" onClose={onClose}>
    <SetupForm onSaved={onSaved} />
  </BottomSheet>
);

/** It lives while the sheet is open, and so begins blank each time. */
function SetupForm({ onSaved }: Pick<Props, 'onSaved'>) {
  const [profile, setProfile] = useState(NO_PROFILE);
  const saving = useAction(saveMeetProfile, { failure: '保存失败，请稍后重试', onDone: onSaved });
  return (
    <View style={{ gap: spacing.space4, padding: spacing.space4, paddingTop: 0 }}>
      <AppText variant="subhead" tone="secondary">
        为本群匹配相同年龄层的用户。资料与奇遇共用，只能设置 1 次且不可修改。
      </AppText>
      <ProfileFields
        labels={{ gender: '性别', birthday: '出生日期' }}
        value={profile}
        onChange={setProfile}
      />
      <Button
        size="large"
        title="保存"
        accessibilityLabel="保存生日"
        disabled={!profile.gender || !profile.birthday}
        loading={saving.isBusy}
        onPress={() => saving.run(profile)}
      />
    </View>
  );
}
