import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useAuthStore } from '../../auth/authStore';
import { updateOwnProfile } from '../../auth/profile';
import { userApi } from '../../auth/userApi';
import { showAlert } from '../../platform/dialogs/alert';
import {
  AppText,
  type AppTheme,
  Avatar,
  GroupedScreen,
  LoadingState,
  RowSection,
  TextDialog,
  useAction,
  useThemedStyles,
} from '../../ui';
import { subheading } from '../../ui/accessibility';
import { Icon } from '../../ui/icons/Icon';
import { Backdrop, Overlay } from '../../ui/overlays/Overlay';
import { QrCode } from '../../ui/QrCode';
import { ProfileItem } from '../ProfileItem';
import { useAvatarChange } from './useAvatarChange';

export function EditProfileScreen() {
  const styles = useThemedStyles(createStyles);
  const user = useAuthStore(state => state.user);
  const [dialog, setDialog] = useState<'nickname' | 'code'>();
  const [code, setCode] = useState('');
  const close = () => setDialog(undefined);

  const avatar = useAvatarChange({
    done: '头像修改成功',
    failureTitle: '错误',
    failure: '头像修改失败',
  });
  const rename = useAction(saveNickname, {
    failureTitle: '错误',
    failure: '昵称修改失败',
    onDone: () => {
      close();
      showAlert('提示', '昵称修改成功');
    },
  });
  const showCode = useAction(userApi.getMyQrcode, {
    failureTitle: '错误',
    failure: '获取二维码失败',
    onDone: ({ qrcode }) => {
      setCode(qrcode);
      setDialog('code');
    },
  });

  return (
    <GroupedScreen safeArea={false}>
      <ScrollView contentContainerStyle={styles.content}>
        <RowSection>
          <ProfileItem label="头像" onPress={avatar.start}>
            {avatar.isBusy ? (
              <LoadingState />
            ) : (
              <Avatar
                source={{ uri: user?.avatar }}
                name={user?.nickname || '我'}
                size={36}
                circle
              />
            )}
          </ProfileItem>
          <ProfileItem
            label="昵称"
            value={user?.nickname || '未设置'}
            onPress={() => setDialog('nickname')}
          />
          <ProfileItem label="二维码" onPress={() => showCode.run()}>
            {showCode.isBusy ? <LoadingState /> : <Icon name="qrcode" />}
          </ProfileItem>
        </RowSection>
      </ScrollView>
      <TextDialog
        visible={dialog === 'nickname'}
        title="修改昵称"
        initialText={user?.nickname ?? ''}
        placeholder="请输入昵称"
        maxLength={20}
        onClose={close}
        onSubmit={nickname => (nickname ? rename.run(nickname) : showAlert('提示', '昵称不能为空'))}
      />
      <Overlay visible={dialog === 'code'} title="我的二维码" onClose={close} style={styles.layer}>
        <View accessibilityViewIsModal tabIndex={-1} style={styles.card}>
          <AppText variant="headline" {...subheading}>
            我的二维码
          </AppText>
          <QrCode value={code} size={200} />
        </View>
        <Backdrop onPress={close} />
      </Overlay>
    </GroupedScreen>
  );
}

async function saveNickname(nickname: string): Promise<void> {
  await userApi.updateUserNickname(nickname);
  await updateOwnProfile({ nickname });
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    content: { padding: spacing.space4 },
    layer: { alignItems: 'center', justifyContent: 'center' },
    card: {
      zIndex: 1,
      width: 280,
      alignItems: 'center',
      gap: spacing.space4,
      paddingVertical: spacing.space6,
      borderRadius: radii.xl,
      backgroundColor: colors.surface.primary,
    },
  });
