import { queryOptions, useQuery } from '@tanstack/react-query';
import { Pressable, View } from 'react-native';
import type { ScreenProps } from '../../core/navigation/routes';
import { dropFromList } from '../../core/query/dropFromList';
import { AppText, confirm, Empty, GroupedScreen, Tag, useAction } from '../../ui';
import { openMenuByMouseAndKeyboard } from '../../ui/keysAndMouse';
import { CardList, useCardStyles } from '../CardList';
import { UNCACHED } from '../queries';
import { type AssistantMemoryItem, assistantApi } from './assistantApi';

const MEMORY_SOURCE_LABELS = new Map([
  ['long', '长期'],
  ['short', '事实'],
]);

const memoriesQuery = (personaId: string) =>
  queryOptions({
    queryKey: ['assistantMemories', personaId],
    queryFn: () => assistantApi.listMemories(personaId),
    ...UNCACHED,
  });

/** Each source counts its own ids. */
const keyOf = ({ source, id }: AssistantMemoryItem) => `${source}:${id}`;

export function AssistantMemoryScreen({ personaId }: ScreenProps<'AssistantMemory'>) {
  return (
    <GroupedScreen safeArea={false}>
      <CardList
        query={useQuery(memoriesQuery(personaId))}
        keyOf={keyOf}
        renderItem={memory => <MemoryCard personaId={personaId} memory={memory} />}
        empty={<Empty description="还没有记忆。和助手多聊几次，它会记住你的偏好。" />}
      />
    </GroupedScreen>
  );
}

function MemoryCard({ personaId, memory }: { personaId: string; memory: AssistantMemoryItem }) {
  const styles = useCardStyles();
  const { source, category, content } = memory;
  const removal = useAction(forget, {
    failureTitle: '删除失败',
    failure: '请稍后重试',
    hasNotice: true,
  });

  async function askToDelete() {
    const warning = '删除后助手将不再引用这条记忆。';
    if (await confirm('删除记忆', warning, { confirmText: '删除', danger: true })) {
      await removal.run(personaId, memory);
    }
  }

  return (
    <Pressable
      accessibilityRole="button"
      onLongPress={askToDelete}
      {...openMenuByMouseAndKeyboard(askToDelete)}
      style={({ pressed }) => [styles.card, pressed && styles.pressed]}
    >
      <View style={styles.row}>
        <Tag text={MEMORY_SOURCE_LABELS.get(source) ?? source} />
        <AppText variant="subhead" tone="secondary" style={styles.fill}>
          {category || '记忆'}
        </AppText>
      </View>
      <AppText variant="callout">{content}</AppText>
      <AppText variant="caption" tone="tertiary">
        长按删除
      </AppText>
    </Pressable>
  );
}

async function forget(personaId: string, memory: AssistantMemoryItem): Promise<void> {
  const source = memory.source === 'short' ? 'short' : 'long';
  await assistantApi.deleteMemory(personaId, memory.id, source);
  dropFromList<AssistantMemoryItem>(
    memoriesQuery(personaId).queryKey,
    held => keyOf(held) === keyOf(memory),
  );
}
