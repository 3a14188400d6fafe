import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { showAlert } from '../../platform/dialogs/alert';
import { AppText, type AppTheme, Button, useAction, useThemedStyles } from '../../ui';
import { type MeetProfile, NO_PROFILE, saveMeetProfile, wasSetBefore } from './meetProfile';
import { ProfileFields } from './ProfileFields';

/** Before the first match. */
export function ProfileForm({ onSaved }: { onSaved(): void }) {
  const styles = useThemedStyles(createStyles);
  const [profile, setProfile] = useState(NO_PROFILE);
  const saving = useAction(makeSureOfProfile, {
    failureTitle: '保存失败',
    failure: '请稍后重试',
    onDone: onSaved,
  });
  const save = () => {
    if (!profile.gender) showAlert('请先选择性别');
    else if (!profile.birthday) showAlert('出生日期无效', '请选择真实的出生日期');
    else void saving.run(profile);
  };
  return (
    <View style={styles.card}>
      <AppText variant="title2" role="heading">
        开始奇遇
      </AppText>
      <AppText variant="subhead" tone="secondary">
        {
          '请设置真实的性别和出生年月。资料只能设置 1 次且不可修改，将影响奇遇匹配结果，请谨慎操作。'
        }
      </AppText>
      <ProfileFields
        labels={{ gender: '真实性别', birthday: '出生年月' }}
        value={profile}
        onChange={setProfile}
      />
      <Button size="large" title="确认并开始奇遇" loading={saving.isBusy} onPress={save} />
    </View>
  );
}

/** Matching needs only that the server has one, whichever it is. */
const makeSureOfProfile = (profile: MeetProfile) =>
  saveMeetProfile(profile).catch(error => {
    if (!wasSetBefore(error)) throw error;
  });

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    card: {
      gap: spacing.space4,
      padding: spacing.space5,
      borderRadius: radii.xl,
      backgroundColor: colors.surface.primary,
    },
  });
