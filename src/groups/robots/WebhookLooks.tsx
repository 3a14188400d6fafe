import { Pressable, StyleSheet } from 'react-native';
import { logAndThrow } from '../../core/log';
import { LONGEST_NAME } from '../../core/textLimits';
import { pickSquarePhoto } from '../../media/pick/pick';
import { discardPickedCopy } from '../../media/pick/pickedCopy';
import { uploadFile } from '../../media/upload/upload';
import {
  AppText,
  type AppTheme,
  Avatar,
  Input,
  SettingsSection,
  useAction,
  useThemedStyles,
} from '../../ui';

export interface Looks {
  name: string;
  avatar?: string;
  isUploading?: boolean;
}

interface Props {
  looks: Looks;
  isLocked?: boolean;
  /** A function of the looks as they are by then: the name may change while a picture is sent. */
  onChange(change: (looks: Looks) => Looks): void;
  /** Enter was pressed in the name. */
  onSubmit(): void;
}

/** A robot's picture and name. The picture is uploaded at once, and saved with the name. */
export function WebhookLooks({ looks, isLocked = false, onChange, onSubmit }: Props) {
  const styles = useThemedStyles(createStyles);
  const change = (patch: Partial<Looks>) => onChange(held => ({ ...held, ...patch }));

  async function pickPicture() {
    const photo = await pickSquarePhoto(400, 0.6);
    if (!photo) return;
    const file = { uri: photo.uri, name: 'avatar.jpg', type: 'image/jpeg' };
    const avatar = await uploadFile(file).finally(() => void discardPickedCopy(file.uri));
    change({ avatar });
  }
  const picking = useAction(
    () => {
      // The album closes before the phone has made its copy: the robot would be saved without it.
      change({ isUploading: true });
      return pickPicture()
        .catch(logAndThrow('[WebhookDetail] Avatar pick error:'))
        .finally(() => change({ isUploading: false }));
    },
    { failure: '头像上传失败' },
  );
  return (
    <SettingsSection>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel="更换头像"
        disabled={isLocked}
        onPress={() => picking.run()}
        style={styles.picture}
      >
        <Avatar source={{ uri: looks.avatar }} name={looks.name.trim() || '机器人'} size={64} />
        {!isLocked && (
          <AppText variant="footnote" tone="tertiary">
            {looks.isUploading ? '上传中...' : '点击更换头像'}
          </AppText>
        )}
      </Pressable>
      <Input
        label="名称"
        placeholder="如：CI通知机器人"
        maxLength={LONGEST_NAME}
        editable={!isLocked}
        value={looks.name}
        onChangeText={name => change({ name })}
        onEnter={onSubmit}
        containerStyle={styles.name}
      />
    </SettingsSection>
  );
}

/** Why the looks can't be saved as they are; undefined when they can. */
export function objectionTo({ name, isUploading }: Looks): string | undefined {
  if (name.trim() === '') return '名称不能为空';
  return isUploading ? '头像上传中，请稍候' : undefined;
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    picture: {
      alignSelf: 'center',
      alignItems: 'center',
      gap: spacing.space2,
      marginTop: spacing.space6,
      marginBottom: spacing.space2,
    },
    name: { marginHorizontal: spacing.space4 },
  });
