/** The two ways to ask: in one's own words, or by a shortcut. */
import {
  Pressable,
  ScrollView,
  type StyleProp,
  StyleSheet,
  TextInput,
  View,
  type ViewStyle,
} from 'react-native';
import { keyboard } from '../../platform/input/keyboard';
import { growingField } from '../../platform/input/textFieldStyle';
import { AppText, type AppTheme, useAppTheme, useThemedStyles } from '../../ui';
import { Icon } from '../../ui/icons/Icon';
import { floatingCard, Tile } from './looks';
import type { AssistantShortcut } from './shortcuts';

const PROMPT_LIMIT = 4000;
const BLUE = '#007aff';

interface InputProps {
  value: string;
  style: StyleProp<ViewStyle>;
  onChangeText(text: string): void;
  onSend(): void;
}

export function AIAssistantInputPanel({ value, style, onChangeText, onSend }: InputProps) {
  const { colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  const isBlank = value.trim() === '';
  return (
    <View style={[styles.input, style]}>
      <TextInput
        autoFocus
        multiline
        value={value}
        maxLength={PROMPT_LIMIT}
        placeholder="让AI助手帮你做…"
        placeholderTextColor={colors.text.tertiary}
        accessibilityLabel="输入给 AI Assistant 的问题"
        onChangeText={onChangeText}
        onKeyPress={event => {
          if (!keyboard.isSendKey(event)) return;
          event.preventDefault();
          if (!isBlank) onSend();
        }}
        style={[styles.field, growingField]}
      />
      <Pressable
        accessibilityRole="button"
        accessibilityLabel="提交问题"
        disabled={isBlank}
        hitSlop={6}
        onPress={onSend}
        style={isBlank && styles.disabled}
      >
        <Tile icon="arrow-up" color={BLUE} size={32} isRound />
      </Pressable>
    </View>
  );
}

interface ShortcutProps {
  shortcuts: readonly AssistantShortcut[];
  style: StyleProp<ViewStyle>;
  onSelect(operationCode: string): void;
}

export function AIAssistantShortcutPanel({ shortcuts, style, onSelect }: ShortcutProps) {
  const { colors } = useAppTheme();
  const styles = useThemedStyles(createStyles);
  return (
    <View accessibilityRole="menu" style={[styles.menu, style]}>
      <ScrollView>
        {shortcuts.map(({ operationCode, label, description, icon }) => (
          <Pressable
            key={operationCode}
            accessibilityRole="menuitem"
            onPress={() => onSelect(operationCode)}
            style={({ pressed }) => [styles.row, pressed && styles.pressed]}
          >
            <Tile icon={icon} color={BLUE} size={30} />
            <View style={styles.texts}>
              <AppText variant="callout">{label}</AppText>
              <AppText variant="caption" tone="tertiary" numberOfLines={1}>
                {description}
              </AppText>
            </View>
            <Icon name="chevron-right" size={20} color={colors.icon.secondary} />
          </Pressable>
        ))}
      </ScrollView>
    </View>
  );
}

function createStyles(theme: AppTheme) {
  const { colors, radii, spacing, typography } = theme;
  return StyleSheet.create({
    input: {
      ...floatingCard(theme),
      flexDirection: 'row',
      alignItems: 'flex-end',
      gap: spacing.space2,
      padding: spacing.space2,
      zIndex: 1,
    },
    field: {
      ...typography.body,
      flex: 1,
      minHeight: 34,
      maxHeight: 110,
      padding: spacing.space1,
      color: colors.text.primary,
      outlineStyle: 'solid',
      outlineWidth: 0,
    },
    disabled: { opacity: 0.4 },
    menu: {
      ...floatingCard(theme),
      position: 'absolute',
      maxHeight: 360,
      padding: spacing.space1,
      zIndex: 1,
    },
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.space3,
      padding: spacing.space2,
      borderRadius: radii.md,
      outlineOffset: -2,
    },
    pressed: { backgroundColor: colors.background.selected },
    texts: { flex: 1 },
  });
}
