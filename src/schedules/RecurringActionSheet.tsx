import { useState } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { Answers, BottomSheet, RadioCard } from '../ui';
import { spacing } from '../ui/theme/theme';
import type { RecurringScope } from './schedule';

interface Props {
  visible: boolean;
  actionType: 'edit' | 'delete';
  onConfirm(scope: RecurringScope): void;
  onCancel(): void;
}

const TITLES = { edit: '修改重复日程', delete: '取消重复日程' };
const SCOPES = [
  {
    scope: 'thisOnly',
    label: '仅此日程',
    edit: '只修改当前这一次日程',
    delete: '只取消当前这一次日程',
  },
  {
    scope: 'thisAndFollowing',
    label: '此日程及以后',
    edit: '修改当前及之后的所有日程',
    delete: '取消当前及之后的所有日程',
  },
  { scope: 'all', label: '所有日程', edit: '修改整个重复系列', delete: '取消整个重复系列' },
] as const;

/** Asks how far a change of one occurrence should reach. */
export function RecurringActionSheet({ visible, ...question }: Props) {
  return (
    <BottomSheet visible={visible} title={TITLES[question.actionType]} onClose={question.onCancel}>
      <Scopes {...question} />
    </BottomSheet>
  );
}

/** Exists while the sheet shows, so each opening starts at the smallest reach. */
function Scopes({ actionType, onConfirm, onCancel }: Omit<Props, 'visible'>) {
  const [chosen, setChosen] = useState<RecurringScope>('thisOnly');
  return (
    <ScrollView contentContainerStyle={styles.content}>
      {SCOPES.map(({ scope, label, ...descriptions }) => (
        <RadioCard
          key={scope}
          label={label}
          description={descriptions[actionType]}
          checked={scope === chosen}
          onPress={() => setChosen(scope)}
        />
      ))}
      <Answers onConfirm={() => onConfirm(chosen)} onCancel={onCancel} />
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  content: { gap: spacing.space2, padding: spacing.space4, paddingTop: 0 },
});
