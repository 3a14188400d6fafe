import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSettingsStore } from '../core/device/settings';
import { playSound, SOUND_THEMES } from '../im/messages/notificationSounds';
import {
  AppText,
  type AppTheme,
  BottomSheet,
  GroupedScreen,
  IconButton,
  ListRow,
  Radio,
  RowSection,
  SwitchRow,
  useThemedStyles,
} from '../ui';

export function NotificationSettingsScreen() {
  const styles = useThemedStyles(createStyles);
  const settings = useSettingsStore();
  const isSilent = !settings.soundEnabled;
  return (
    <GroupedScreen safeArea={false}>
      <ScrollView contentContainerStyle={styles.content}>
        <RowSection>
          <SwitchRow
            label="声音"
            value={settings.soundEnabled}
            onValueChange={settings.setSoundEnabled}
          />
        </RowSection>
        <RowSection>
          <SoundPicker
            label="消息提示音"
            sound={settings.notificationSound}
            onSelect={settings.setNotificationSound}
            disabled={isSilent}
          />
          <SoundPicker
            label="@提醒音"
            sound={settings.mentionSound}
            onSelect={settings.setMentionSound}
            disabled={isSilent}
          />
          <SoundPicker
            label="特别关注音"
            sound={settings.specialSound}
            onSelect={settings.setSpecialSound}
            disabled={isSilent}
          />
        </RowSection>
      </ScrollView>
    </GroupedScreen>
  );
}

interface SoundPickerProps {
  label: string;
  sound: string;
  onSelect(sound: string): void;
  disabled: boolean;
}

function SoundPicker({ label, sound, onSelect, disabled }: SoundPickerProps) {
  const styles = useThemedStyles(createStyles);
  const [isOpen, setIsOpen] = useState(false);
  const current = SOUND_THEMES.find(({ key }) => key === sound)?.label ?? '无';
  const select = (key: string) => {
    onSelect(key);
    playSound(key);
    setIsOpen(false);
  };
  return (
    <>
      <ListRow
        title={label}
        accessibilityLabel={`${label}，${current}`}
        trailing={
          <AppText variant="subhead" tone="secondary">
            {current}
          </AppText>
        }
        showChevron
        disabled={disabled}
        onPress={() => setIsOpen(true)}
      />
      <BottomSheet visible={isOpen} title={label} onClose={() => setIsOpen(false)}>
        <ScrollView role="radiogroup" accessibilityLabel={label}>
          {SOUND_THEMES.map(theme => (
            <View key={theme.key} style={[styles.sound, theme.key === sound && styles.selected]}>
              <View style={styles.radio}>
                <Radio
                  label={theme.label}
                  checked={theme.key === sound}
                  onPress={() => select(theme.key)}
                />
              </View>
              {theme.file !== null && (
                <IconButton
                  icon="volume-high"
                  accessibilityLabel={`试听${theme.label}`}
                  hitSlop={8}
                  onPress={() => playSound(theme.key)}
                />
              )}
            </View>
          ))}
        </ScrollView>
      </BottomSheet>
    </>
  );
}

const createStyles = ({ colors, spacing }: AppTheme) =>
  StyleSheet.create({
    content: { padding: spacing.space4, gap: spacing.space4 },
    sound: {
      flexDirection: 'row',
      alignItems: 'center',
      minHeight: 48,
      paddingHorizontal: spacing.space4,
    },
    radio: { flex: 1 },
    selected: { backgroundColor: colors.background.accentSoft },
  });
