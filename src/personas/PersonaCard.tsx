import { useNavigation } from '@react-navigation/native';
import { Pressable, StyleSheet, View } from 'react-native';
import {
  AppText,
  type AppTheme,
  Avatar,
  confirm,
  SettingsSection,
  Tag,
  Toggle,
  useAction,
  useThemedStyles,
} from '../ui';
import type { Persona } from './persona';
import { useDeletePersona, useSetPersonaEnabled } from './queries';

const FAILED = { failureTitle: '操作失败', failure: '请稍后重试', hasNotice: true };

export function PersonaCard({ persona }: { persona: Persona }) {
  const { id: personaId, name, avatar, description, enabled, isAssistant } = persona;
  const navigation = useNavigation();
  const styles = useThemedStyles(createStyles);
  const switching = useAction(useSetPersonaEnabled().mutateAsync, FAILED);
  const removal = useAction(useDeletePersona().mutateAsync, FAILED);
  const state = enabled ? description : '已停用';

  async function askToDelete() {
    const question = `确定要删除虚拟人格 "${name}" 吗？`;
    if (await confirm('确认删除', question, { confirmText: '删除', danger: true })) {
      await removal.run(personaId);
    }
  }

  return (
    <SettingsSection>
      <View style={styles.main}>
        <Avatar source={{ uri: avatar }} name={name} size={48} noCache />
        <View style={styles.texts}>
          <View style={styles.nameRow}>
            <AppText variant="bodyMedium" numberOfLines={1} style={styles.name}>
              {name}
            </AppText>
            {isAssistant && <Tag text="AI" />}
          </View>
          {state !== '' && (
            <AppText variant="subhead" tone="tertiary" numberOfLines={1}>
              {state}
            </AppText>
          )}
        </View>
        <Toggle
          label={`启用${name}`}
          value={enabled}
          onValueChange={isOn => switching.run({ id: personaId, enabled: isOn })}
        />
      </View>
      <View style={styles.cells}>
        {isAssistant && (
          <>
            <Cell
              title="任务"
              label={`查看${name}的任务`}
              onPress={() => navigation.navigate('AssistantTaskList', { personaId })}
            />
            <Cell
              title="记忆"
              label={`查看${name}的记忆`}
              onPress={() => navigation.navigate('AssistantMemory', { personaId })}
            />
          </>
        )}
        <Cell
          title="编辑"
          label={`编辑${name}`}
          onPress={() =>
            navigation.navigate(isAssistant ? 'AssistantForm' : 'PersonaEdit', { personaId })
          }
        />
        <Cell title="删除" label={`删除${name}`} danger onPress={askToDelete} />
      </View>
    </SettingsSection>
  );
}

function Cell(props: { title: string; label: string; danger?: boolean; onPress(): void }) {
  const styles = useThemedStyles(createStyles);
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={props.label}
      onPress={props.onPress}
      style={({ pressed }) => [styles.cell, pressed && styles.pressed]}
    >
      <AppText variant="subhead" tone={props.danger ? 'danger' : 'secondary'}>
        {props.title}
      </AppText>
    </Pressable>
  );
}

const createStyles = ({ colors, spacing }: AppTheme) =>
  StyleSheet.create({
    main: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.space3,
      padding: spacing.space4,
    },
    texts: { flex: 1 },
    nameRow: { flexDirection: 'row', alignItems: 'center', gap: spacing.space2 },
    name: { flexShrink: 1 },
    // The ground shows between the cells as their dividers.
    cells: {
      flexDirection: 'row',
      gap: StyleSheet.hairlineWidth,
      paddingTop: StyleSheet.hairlineWidth,
      backgroundColor: colors.border.default,
    },
    cell: {
      flex: 1,
      minHeight: 44,
      alignItems: 'center',
      justifyContent: 'center',
      outlineOffset: -2,
      backgroundColor: colors.surface.primary,
    },
    pressed: { backgroundColor: colors.background.selected },
  });
