/** What a task's page only shows: its plan, what has happened, and the files that came of it. */
import type { ReactNode } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { isHttpUrl } from '../../core/webAddress';
import { FileIcon } from '../../media/views/FileIcon';
import { openUrl } from '../../platform/sharing/openUrl';
import { AppText, type AppTheme, SettingsSection, useAction, useThemedStyles } from '../../ui';
import type { AssistantArtifact, AssistantTaskEvent } from './assistantApi';
import { formatSize, formatTime } from './task';

export function Section({ title, children }: { title: string; children: ReactNode }) {
  const styles = useThemedStyles(createStyles);
  return (
    <SettingsSection title={title}>
      <View style={styles.section}>{children}</View>
    </SettingsSection>
  );
}

export function Plan({ steps }: { steps: readonly string[] }) {
  if (steps.length === 0) return null;
  return (
    <Section title="执行计划">
      {steps
        .map((step, index) => `${index + 1}. ${step}`)
        .map(line => (
          <AppText key={line} variant="callout">
            {line}
          </AppText>
        ))}
    </Section>
  );
}

export function Timeline({ events }: { events: readonly AssistantTaskEvent[] }) {
  return (
    <Section title="时间线">
      {events.length === 0 && <Quiet text="等待助手上报进度…" />}
      {events.map(event => (
        <EventRow key={event.id} event={event} />
      ))}
    </Section>
  );
}

export function Artifacts({ artifacts }: { artifacts: readonly AssistantArtifact[] }) {
  return (
    <Section title={`产物（${artifacts.length}）`}>
      {artifacts.length === 0 && <Quiet text="还没有产物" />}
      {artifacts.map(artifact => (
        <ArtifactRow key={artifact.id} artifact={artifact} />
      ))}
    </Section>
  );
}

function EventRow({ event: { type, title, createdAt } }: { event: AssistantTaskEvent }) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.row}>
      <View style={styles.dot} />
      <View style={styles.texts}>
        <AppText variant="callout">{title || type}</AppText>
        <AppText variant="caption" tone="tertiary">{`${type} · ${formatTime(createdAt)}`}</AppText>
      </View>
    </View>
  );
}

function ArtifactRow({ artifact: { name, kind, size, ossUrl } }: { artifact: AssistantArtifact }) {
  const styles = useThemedStyles(createStyles);
  const opening = useAction(openDownload, { failure: '无法打开这个文件' });
  return (
    <Pressable
      accessibilityRole="button"
      disabled={!ossUrl}
      onPress={() => opening.run(ossUrl)}
      style={({ pressed }) => [styles.row, styles.artifact, pressed && styles.pressed]}
    >
      <FileIcon fileName={name} size={32} />
      <View style={styles.texts}>
        <AppText variant="callout" numberOfLines={1}>
          {name}
        </AppText>
        <AppText variant="caption" tone="tertiary">
          {kind || '文件'}
          {size > 0 && ` · ${formatSize(size)}`}
        </AppText>
      </View>
      <AppText variant="subhead" tone="tertiary" style={ossUrl !== '' && styles.link}>
        {ossUrl ? '打开' : '处理中'}
      </AppText>
    </Pressable>
  );
}

/** An agent wrote this address: with another scheme it could run a script or start any app. */
async function openDownload(url: string): Promise<void> {
  if (!isHttpUrl(url)) throw new Error('The artifact has no web address');
  await openUrl(url);
}

const Quiet = ({ text }: { text: string }) => (
  <AppText variant="subhead" tone="tertiary">
    {text}
  </AppText>
);

const createStyles = ({ colors, radii, spacing }: AppTheme) =>
  StyleSheet.create({
    section: { gap: spacing.space3, padding: spacing.space4 },
    row: { flexDirection: 'row', gap: spacing.space3 },
    texts: { flex: 1 },
    dot: {
      width: 8,
      height: 8,
      // Level with the first line.
      marginTop: 7,
      borderRadius: radii.full,
      backgroundColor: colors.border.strong,
    },
    artifact: { alignItems: 'center', minHeight: 44 },
    pressed: { opacity: 0.6 },
    link: { color: colors.action.accent },
  });
