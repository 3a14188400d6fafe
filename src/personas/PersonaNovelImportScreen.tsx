import { StackActions, useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { Pressable, StyleSheet } from 'react-native';
import { pickFile } from '../media/pick/pick';
import { usePicking } from '../media/pick/usePicking';
import { showAlert } from '../platform/dialogs/alert';
import type { LocalFile } from '../platform/network/sendFile.types';
import {
  AppText,
  type AppTheme,
  ChipRow,
  Input,
  Labelled,
  Screen,
  useAction,
  useAppTheme,
  useThemedStyles,
} from '../ui';
import { Icon } from '../ui/icons/Icon';
import { AvatarTile, pickPersonaAvatar } from './AvatarTile';
import { FormPage, optionsOf } from './FormPage';
import { RELATIONSHIPS } from './persona';
import { useUploadNovel } from './queries';
import { useSuccessAlert } from './useSuccessAlert';

const PLAIN_TEXT = 'text/plain';
const pickNovel = () => pickFile(PLAIN_TEXT);

export function PersonaNovelImportScreen() {
  const navigation = useNavigation();
  const { colors } = useAppTheme();
  const [name, setName] = useState('');
  const [avatarPath, setAvatarPath] = useState('');
  const [relationship, setRelationship] = useState('');
  const [novel, setNovel] = useState<LocalFile>();
  const upload = useAction(useUploadNovel().mutateAsync, {
    failureTitle: '失败',
    failure: '上传失败，请重试',
    onDone: useSuccessAlert('虚拟人格已创建，小说解析将在后台进行，完成后自动完善资料', () =>
      navigation.dispatch(StackActions.popTo('PersonaList')),
    ),
  });
  const pickingAvatar = usePicking(pickPersonaAvatar, photo => photo && setAvatarPath(photo.uri));
  const pickingNovel = usePicking(pickNovel, file => {
    if (file) setNovel({ uri: file.uri, name: file.fileName, type: file.mimeType ?? PLAIN_TEXT });
  });

  function submit() {
    const characterName = name.trim();
    if (!characterName) return showAlert('提示', '请输入人物姓名');
    if (!avatarPath) return showAlert('提示', '请上传头像');
    if (!relationship) return showAlert('提示', '请选择与你的关系');
    if (!novel) return showAlert('提示', '请选择小说文件');
    void upload.run({ novel, characterName, avatarPath, relationship });
  }

  return (
    <Screen safeArea={false}>
      <FormPage
        submitLabel="创建虚拟人格"
        isBusy={upload.isBusy || pickingAvatar.isBusy || pickingNovel.isBusy}
        onSubmit={submit}
      >
        <Input
          label="1. 输入人物姓名 *"
          placeholder="请输入小说中的人物姓名"
          value={name}
          onChangeText={setName}
        />
        <Labelled label="2. 上传头像 *">
          <AvatarTile
            uri={avatarPath}
            placeholder={
              <Icon name="account-plus-outline" size={32} color={colors.icon.secondary} />
            }
            diameter={84}
            onPress={() => pickingAvatar.run()}
          />
        </Labelled>
        <Labelled label="3. 选择与你的关系 *">
          <ChipRow
            value={relationship}
            options={optionsOf(RELATIONSHIPS)}
            onChange={setRelationship}
          />
        </Labelled>
        <Labelled label="4. 上传小说文件 *">
          <FileBox name={novel?.name} onPress={() => pickingNovel.run()} />
        </Labelled>
      </FormPage>
    </Screen>
  );
}

function FileBox({ name, onPress }: { name?: string; onPress(): void }) {
  const { colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  return (
    <Pressable
      accessibilityRole="button"
      onPress={onPress}
      style={({ pressed }) => [styles.box, pressed && styles.pressed]}
    >
      <Icon
        name={name ? 'file-document-outline' : 'folder-outline'}
        size={32}
        color={colors.icon.secondary}
      />
      <AppText variant="callout" numberOfLines={2}>
        {name ?? '点击上传小说文件'}
      </AppText>
      {!name && (
        <AppText variant="footnote" tone="tertiary">
          支持 .txt
        </AppText>
      )}
    </Pressable>
  );
}

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    box: {
      minHeight: 120,
      alignItems: 'center',
      justifyContent: 'center',
      gap: spacing.space1,
      padding: spacing.space4,
      borderWidth: 1,
      borderStyle: 'dashed',
      borderColor: colors.border.strong,
      borderRadius: radii.lg,
    },
    pressed: { backgroundColor: colors.background.selected },
  });
