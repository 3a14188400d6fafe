import { useIsFocused, useNavigation } from '@react-navigation/native';
import { type ComponentRef, useRef, useState } from 'react';
import { Pressable, ScrollView, StatusBar, StyleSheet, View } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';
import type { ScreenProps } from '../../core/navigation/routes';
import { AppText, IconButton } from '../../ui';
import { immersiveColors, radii, spacing } from '../../ui/theme/theme';
import type { Conversation, VoiceChatState } from './conversationState';
import { type RobotExpression, RobotFace } from './face/RobotFace';
import { useFullDuplexVoice } from './useFullDuplexVoice';

const LOOKS: Record<VoiceChatState, { expression: RobotExpression; status?: string }> = {
  connecting: { expression: 'thinking', status: '连接中...' },
  idle: { expression: 'idle' },
  listening: { expression: 'talking', status: '聆听中...' },
  processing: { expression: 'thinking', status: '思考中...' },
  speaking: { expression: 'talking' },
  error: { expression: 'bored' },
};

export function RobotFaceScreen({ personaUsername }: ScreenProps<'RobotFace'>) {
  const navigation = useNavigation();
  const isFocused = useIsFocused();
  const voice = useFullDuplexVoice({ personaUsername });
  const [showsTranscript, setShowsTranscript] = useState(false);
  const { expression, status } = LOOKS[voice.state];
  return (
    <SafeAreaView style={styles.screen}>
      {isFocused && <StatusBar barStyle="light-content" />}
      <View style={styles.header}>
        <IconButton
          icon="arrow-left"
          color={immersiveColors.text}
          accessibilityLabel="返回"
          onPress={() => navigation.goBack()}
        />
      </View>
      <View style={styles.stage}>
        <RobotFace expression={expression} size={320} />
        <View role="status" style={styles.words}>
          {status && <AppText style={styles.muted}>{status}</AppText>}
          {voice.error && <AppText style={styles.error}>{voice.error}</AppText>}
          {voice.isBrokenOff ? (
            <Pill title="重试" onPress={voice.connect} />
          ) : (
            <AppText numberOfLines={3} style={styles.reply}>
              {voice.robotText}
            </AppText>
          )}
        </View>
      </View>
      <View style={styles.bar}>
        <Pill title="文字记录" onPress={() => setShowsTranscript(!showsTranscript)} />
        <View style={styles.wide}>
          <Pill
            title={voice.isMuted ? '取消静音' : '静音'}
            isAccented={voice.isMuted}
            onPress={voice.isMuted ? voice.unmute : voice.mute}
          />
        </View>
      </View>
      {showsTranscript && <Transcript transcript={voice.transcript} />}
    </SafeAreaView>
  );
}

function Pill(props: { title: string; isAccented?: boolean; onPress(): void }) {
  return (
    <Pressable
      role="button"
      onPress={props.onPress}
      style={({ pressed }) => [
        styles.pill,
        props.isAccented && styles.accented,
        pressed && styles.pressed,
      ]}
    >
      <AppText variant="bodyMedium" style={styles.bright}>
        {props.title}
      </AppText>
    </Pressable>
  );
}

function Transcript({ transcript }: Pick<Conversation, 'transcript'>) {
  const list = useRef<ComponentRef<typeof ScrollView>>(null);
  return (
    <ScrollView
      ref={list}
      onContentSizeChange={() => list.current?.scrollToEnd()}
      style={styles.transcript}
      contentContainerStyle={styles.entries}
    >
      {transcript.length === 0 && (
        <AppText variant="subhead" style={styles.muted}>
          暂无对话记录
        </AppText>
      )}
      {transcript.map(({ role, text }, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: entries are only added, at the end
        <View key={index}>
          <AppText variant="caption" style={styles.speaker}>
            {role === 'user' ? '你' : 'AI'}
          </AppText>
          <AppText variant="subhead" style={styles.bright}>
            {text}
          </AppText>
        </View>
      ))}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: immersiveColors.background },
  header: {
    minHeight: 56,
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: spacing.space2,
  },
  stage: { flex: 1, alignItems: 'center', justifyContent: 'center', overflow: 'hidden' },
  // The face stays where it is, whatever is said.
  words: {
    minHeight: 112,
    alignItems: 'center',
    gap: spacing.space3,
    paddingHorizontal: spacing.space6,
  },
  bright: { color: immersiveColors.text },
  muted: { color: immersiveColors.textMuted, textAlign: 'center' },
  error: { color: immersiveColors.accent, textAlign: 'center' },
  reply: { color: immersiveColors.text, textAlign: 'center' },
  bar: { flexDirection: 'row', gap: spacing.space3, padding: spacing.space4 },
  wide: { flex: 1 },
  pill: {
    minHeight: 48,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: spacing.space6,
    borderRadius: radii.full,
    backgroundColor: immersiveColors.surface,
  },
  accented: { backgroundColor: immersiveColors.accent },
  pressed: { opacity: 0.7 },
  transcript: {
    flexGrow: 0,
    maxHeight: 200,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderColor: immersiveColors.border,
  },
  entries: { gap: spacing.space3, padding: spacing.space4 },
  speaker: { color: immersiveColors.textMuted },
});
