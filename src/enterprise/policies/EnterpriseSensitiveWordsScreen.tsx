import { useInfiniteQuery } from '@tanstack/react-query';
import { useState } from 'react';
import type { ScreenProps } from '../../core/navigation/routes';
import {
  ActionBar,
  Button,
  confirm,
  Empty,
  IconButton,
  ListRow,
  QueryList,
  Screen,
  useAction,
  useAppTheme,
} from '../../ui';
import { WithControl } from '../parts/Cards';
import { loadFailure } from '../parts/Loaded';
import { AddWordDialog } from './AddWordDialog';
import { deleteWord, WORD_ACTIONS, wordsQuery } from './sensitiveWords';

type Props = ScreenProps<'EnterpriseSensitiveWords'>;

export function EnterpriseSensitiveWordsScreen({ organizationId }: Props) {
  const { colors } = useAppTheme();
  const words = useInfiniteQuery(wordsQuery(organizationId));
  const [isAdding, setIsAdding] = useState(false);
  const remove = useAction(deleteWord, {
    failure: '删除失败',
    hasNotice: true,
    itemOf: (_, id) => id,
  });

  const askToDelete = async (id: string) => {
    if (
      await confirm('确认删除', '确定要删除该敏感词吗？', { confirmText: '删除', danger: true })
    ) {
      await remove.run(organizationId, id);
    }
  };

  return (
    <Screen safeArea={false}>
      <QueryList
        query={words}
        failure={loadFailure()}
        keyOf={({ id }) => id}
        empty={<Empty icon="alert-octagon-outline" title="暂无敏感词" />}
        renderItem={({ id, word, action }) => (
          <WithControl
            control={
              <IconButton
                icon="delete-outline"
                size={24}
                color={colors.text.danger}
                accessibilityLabel={`删除 ${word}`}
                onPress={() => askToDelete(id)}
              />
            }
          >
            <ListRow
              title={word}
              subtitle={WORD_ACTIONS.find(({ value }) => value === action)?.label ?? action}
            />
          </WithControl>
        )}
      />
      <ActionBar>
        <Button
          title="添加"
          accessibilityLabel="添加敏感词"
          size="large"
          onPress={() => setIsAdding(true)}
        />
      </ActionBar>
      <AddWordDialog
        visible={isAdding}
        organizationId={organizationId}
        onClose={() => setIsAdding(false)}
      />
    </Screen>
  );
}
