import { Pressable, ScrollView, StyleSheet, View } from 'react-native';
import { linkByKeyboard } from '../ui/keysAndMouse';
import { Overlay } from '../ui/overlays/Overlay';
import { AppText } from '../ui/text/AppText';
import { lightTheme } from '../ui/theme/theme';

interface Props {
  visible: boolean;
  onAccept(): void;
  onReject(): void;
  onViewPolicy(): void;
}

/** Asks for consent before anything else runs, in light colours whatever the theme. */
export function PrivacyConsentModal({ visible, onAccept, onReject, onViewPolicy }: Props) {
  return (
    <Overlay visible={visible} title="隐私保护提示" onClose={onReject} style={styles.layer}>
      {/* It takes the first focus, so that no choice is made by a stray Enter. */}
      <View style={styles.card} tabIndex={0}>
        <AppText variant="headline" style={[styles.text, styles.title]}>
          隐私保护提示
        </AppText>
        <ScrollView style={styles.scroll}>
          <AppText variant="callout" style={styles.text}>
            感谢您使用澄语。我们将按照隐私政策处理您的个人信息，并保障您的信息安全。
          </AppText>
          <AppText variant="callout" style={[styles.text, styles.paragraph]}>
            请阅读
            <AppText
              variant="callout"
              style={styles.link}
              accessibilityRole="link"
              accessibilityLabel="隐私政策"
              onPress={onViewPolicy}
              {...linkByKeyboard(onViewPolicy)}
            >
              《隐私政策》
            </AppText>
            ，点击同意即表示您已理解并同意。
          </AppText>
        </ScrollView>
        <View style={styles.buttons}>
          <Choice title="不同意并退出" onPress={onReject} />
          <Choice title="同意并继续" onPress={onAccept} isMain />
        </View>
      </View>
    </Overlay>
  );
}

function Choice({
  title,
  onPress,
  isMain = false,
}: {
  title: string;
  onPress(): void;
  isMain?: boolean;
}) {
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={title}
      onPress={onPress}
      style={({ pressed }) => [
        styles.button,
        isMain && styles.mainButton,
        pressed && styles.pressed,
      ]}
    >
      <AppText variant="callout" style={[styles.buttonText, isMain && styles.mainButtonText]}>
        {title}
      </AppText>
    </Pressable>
  );
}

const { colors, radii, spacing } = lightTheme;
const styles = StyleSheet.create({
  layer: { alignItems: 'center', justifyContent: 'center', padding: spacing.space6 },
  card: {
    width: '100%',
    maxWidth: 360,
    maxHeight: '80%',
    outlineWidth: 0,
    padding: spacing.space5,
    borderRadius: radii.xl,
    backgroundColor: colors.surface.primary,
  },
  title: { textAlign: 'center', marginBottom: spacing.space3 },
  scroll: { flexGrow: 0 },
  text: { color: colors.text.primary },
  paragraph: { marginTop: spacing.space2 },
  link: { color: colors.action.accent },
  buttons: { flexDirection: 'row', gap: spacing.space3, marginTop: spacing.space5 },
  button: {
    flex: 1,
    minHeight: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radii.md,
    backgroundColor: colors.background.subtle,
  },
  mainButton: { backgroundColor: colors.action.accent },
  pressed: { opacity: 0.8 },
  buttonText: { color: colors.text.primary, fontWeight: '500', textAlign: 'center' },
  mainButtonText: { color: colors.text.inverse },
});
