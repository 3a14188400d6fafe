import { useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { AppText, type AppTheme, useThemedStyles } from '../../ui';
import { ChatBubble } from '../messages/bubble/ChatBubble';
import { Notice } from '../messages/Notice';
import { formatExampleContent, type MessageExampleItem } from './example';

interface Props {
  example: MessageExampleItem;
  isCopied: boolean;
  onCopy(): void;
}

export function ExampleCard({ example, isCopied, onCopy }: Props) {
  const styles = useThemedStyles(createStyles);
  const [isExpanded, setIsExpanded] = useState(false);
  const { msgType, label, description, message } = example;
  return (
    <View role="group" aria-label={label} style={styles.card}>
      <View style={styles.head}>
        <AppText variant="caption" style={styles.badge}>
          {msgType}
        </AppText>
        <View style={styles.names}>
          <AppText variant="callout" style={styles.label}>
            {label}
          </AppText>
          <AppText variant="caption" tone="tertiary">
            {description}
          </AppText>
        </View>
        <SmallButton title={isCopied ? '已复制' : '复制'} isDone={isCopied} onPress={onCopy} />
        <SmallButton
          title={isExpanded ? '收起' : '查看'}
          onPress={() => setIsExpanded(!isExpanded)}
        />
      </View>
      <View style={styles.preview}>
        {message.type === 'action' ? (
          <Notice text={message.content} />
        ) : (
          <ChatBubble
            message={message}
            continuesRun={false}
            isHighlighted={false}
            isSelected={false}
          />
        )}
      </View>
      {isExpanded && <Format {...example} />}
    </View>
  );
}

function Format({ message: { content, extra = {} }, contentDesc, extDesc }: MessageExampleItem) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.format}>
      <Field name="content" note={contentDesc} code={formatExampleContent(content)} />
      {Object.keys(extra).length > 0 ? (
        <Field name="extra" note={extDesc ?? '扩展信息'} code={JSON.stringify(extra, null, 2)} />
      ) : (
        <Field name="extra" note="该类型消息无 extra 字段，发送时传 null 或空对象" />
      )}
    </View>
  );
}

function Field({ name, note, code }: { name: string; note: string; code?: string }) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.field}>
      <AppText variant="footnote" style={styles.fieldName}>
        {name}
      </AppText>
      <AppText variant="caption" tone="tertiary">
        {note}
      </AppText>
      {code !== undefined && (
        <AppText variant="caption" selectable style={styles.code}>
          {code}
        </AppText>
      )}
    </View>
  );
}

function SmallButton(props: { title: string; isDone?: boolean; onPress(): void }) {
  const styles = useThemedStyles(createStyles);
  return (
    <Pressable accessibilityRole="button" onPress={props.onPress} style={styles.button}>
      <AppText variant="caption" style={[styles.buttonTitle, props.isDone && styles.done]}>
        {props.title}
      </AppText>
    </Pressable>
  );
}

const createStyles = ({ colors, fontFamilies, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    card: {
      gap: spacing.space2,
      padding: spacing.space2,
      borderRadius: radii.lg,
      backgroundColor: colors.surface.primary,
    },
    head: { flexDirection: 'row', alignItems: 'center', gap: spacing.space2 },
    badge: {
      minWidth: 28,
      paddingVertical: 6,
      borderRadius: radii.sm,
      backgroundColor: colors.background.accentSoft,
      color: colors.action.accent,
      fontWeight: '600',
      textAlign: 'center',
    },
    names: { flex: 1 },
    label: { fontWeight: '600' },
    button: { minHeight: 44, justifyContent: 'center' },
    buttonTitle: {
      paddingHorizontal: spacing.space2,
      paddingVertical: spacing.space1,
      borderWidth: 1,
      borderColor: colors.border.default,
      borderRadius: radii.sm,
    },
    done: { borderColor: colors.status.success, color: colors.status.success },
    preview: {
      paddingVertical: spacing.space1,
      borderRadius: radii.md,
      backgroundColor: colors.background.grouped,
    },
    format: {
      gap: spacing.space3,
      padding: spacing.space1,
      paddingTop: spacing.space2,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderStyle: 'dashed',
      borderColor: colors.text.disabled,
    },
    field: { gap: spacing.space1 },
    fieldName: { fontFamily: fontFamilies.code, color: colors.action.accent },
    code: {
      padding: spacing.space2,
      borderRadius: radii.sm,
      backgroundColor: colors.background.grouped,
      fontFamily: fontFamilies.code,
    },
  });
