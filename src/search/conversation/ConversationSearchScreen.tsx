/** The stored history of one conversation: by keyword, by date or by kind. */
import { useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import type { ScreenProps } from '../../core/navigation/routes';
import {
  AboveKeyboard,
  AppText,
  type AppTheme,
  BackButton,
  Button,
  Empty,
  Input,
  Screen,
  useAppTheme,
  useThemedStyles,
} from '../../ui';
import { Icon } from '../../ui/icons/Icon';
import type { FilterType, SearchScope } from '../categories';
import { SearchField } from '../SearchField';
import { ConversationHits } from './ConversationHits';

const SHORTCUTS = [
  { key: 'date', label: '日期', title: '日期搜索', icon: 'calendar-month-outline', tone: 'accent' },
  {
    key: 'media',
    label: '图片视频',
    title: '图片视频',
    icon: 'image-multiple-outline',
    tone: 'success',
  },
  { key: 'file', label: '文件', title: '文件', icon: 'file-document-outline', tone: 'warning' },
  { key: 'link', label: '链接', title: '链接', icon: 'link-variant', tone: 'danger' },
] as const;

export function ConversationSearchScreen(params: ScreenProps<'ConversationSearch'>) {
  const scope = {
    sessionId: params.conversationId,
    sessionName: params.title,
    isGroup: params.isGroup,
  };
  const styles = useThemedStyles(createStyles);
  const [text, setText] = useState('');
  // Further pages are of what was submitted, whatever the field holds by then.
  const [keyword, setKeyword] = useState('');
  const [view, setView] = useState(params.filterType);

  function body() {
    if (keyword)
      return <ConversationHits key={`"${keyword}`} scope={scope} by="keyword" text={keyword} />;
    if (!view) return text.trim() === '' && <Shortcuts onOpen={setView} />;
    return (
      <>
        <View style={styles.viewHeader}>
          <BackButton onPress={() => setView(undefined)} />
          <AppText variant="headline">{SHORTCUTS.find(({ key }) => key === view)?.title}</AppText>
        </View>
        {view === 'date' ? (
          <DateView scope={scope} />
        ) : (
          <ConversationHits scope={scope} by={view} text="" />
        )}
      </>
    );
  }
  return (
    <Screen safeArea={false}>
      <SearchField
        placeholder="搜索聊天记录"
        value={text}
        onChangeText={edited => {
          setText(edited);
          if (edited === '') setKeyword('');
        }}
        onSubmitEditing={() => setKeyword(text.trim())}
      />
      <AboveKeyboard>{body()}</AboveKeyboard>
    </Screen>
  );
}

function Shortcuts({ onOpen }: { onOpen(view: FilterType): void }) {
  const { status, action, icon: iconColors } = useAppTheme().colors;
  const styles = useThemedStyles(createStyles);
  const tones = { ...status, accent: action.accent };
  return (
    <View style={styles.grid}>
      {SHORTCUTS.map(({ key, label, icon, tone }) => (
        <Pressable
          key={key}
          accessibilityRole="button"
          accessibilityLabel={label}
          onPress={() => onOpen(key)}
          style={({ pressed }) => [styles.shortcut, pressed && styles.pressed]}
        >
          <View style={[styles.tile, { backgroundColor: tones[tone] }]}>
            <Icon name={icon} color={iconColors.inverse} />
          </View>
          <AppText variant="subhead">{label}</AppText>
        </Pressable>
      ))}
    </View>
  );
}

function DateView({ scope }: { scope: SearchScope }) {
  const styles = useThemedStyles(createStyles);
  const [text, setText] = useState('');
  const [date, setDate] = useState('');
  const find = () => setDate(text.trim());
  return (
    <>
      <View style={styles.dateRow}>
        <Input
          accessibilityLabel="日期"
          placeholder="2024-01-15"
          keyboardType="numbers-and-punctuation"
          value={text}
          onChangeText={setText}
          onSubmitEditing={find}
          containerStyle={styles.date}
        />
        <Button title="查找" onPress={find} />
      </View>
      {date ? (
        <ConversationHits key={date} scope={scope} by="date" text={date} />
      ) : (
        <Empty title="请输入日期查看消息" />
      )}
    </>
  );
}

const createStyles = ({ radii, spacing }: AppTheme) =>
  StyleSheet.create({
    viewHeader: { flexDirection: 'row', alignItems: 'center', paddingHorizontal: spacing.space2 },
    grid: { flexDirection: 'row', flexWrap: 'wrap', padding: spacing.space6 },
    shortcut: { width: '50%', alignItems: 'center', gap: spacing.space2, padding: spacing.space4 },
    pressed: { opacity: 0.6 },
    tile: { padding: spacing.space3, borderRadius: radii.lg },
    dateRow: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.space2,
      paddingHorizontal: spacing.space4,
      paddingBottom: spacing.space2,
    },
    date: { flex: 1, marginBottom: 0 },
  });
