import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { dropFromList } from '../../../core/query/dropFromList';
import { monthOf } from '../../../core/time/calendar';
import {
  type AppTheme,
  Button,
  confirm,
  Empty,
  ListRow,
  QueryList,
  SelectField,
  Tag,
  TextButton,
  useAction,
  useThemedStyles,
} from '../../../ui';
import { attendanceApi } from '../../attendanceApi';
import { specialDatesQuery } from '../queries';
import type { SpecialDate } from '../records';
import { SheetButtons } from '../SheetForm';
import { AttendanceDatePicker } from './pickers';
import { describeSpecialDate, EMPTY_SPECIAL_DATE } from './rules';
import { SpecialDateForm } from './SpecialDateForm';

interface SpecialDatesTabProps {
  groupId: string;
  /** "YYYY-MM" */
  month: string;
  onMonth(month: string): void;
  onClose(): void;
}

export function SpecialDatesTab({ groupId, month, onMonth, onClose }: SpecialDatesTabProps) {
  const styles = useThemedStyles(createStyles);
  const query = specialDatesQuery(groupId, monthOf(month));
  const dates = useQuery(query);
  const [edited, setEdited] = useState<SpecialDate>();
  const [isPickingMonth, setIsPickingMonth] = useState(false);

  const removal = useAction(
    async (id: string) => {
      await attendanceApi.deleteAdminSpecialDate(id);
      dropFromList<SpecialDate>(query.queryKey, date => date.id === id);
    },
    { failure: '删除特殊日期失败', hasNotice: true, itemOf: id => id },
  );
  const askToDelete = async ({ id, name }: SpecialDate) => {
    const answers = { confirmText: '删除', danger: true };
    if (id && (await confirm('删除特殊日期', `确定删除特殊日期"${name}"吗？`, answers))) {
      await removal.run(id);
    }
  };

  if (edited) {
    return (
      <SpecialDateForm
        initial={{ ...edited, groupId }}
        onSaved={({ specialDate }) => {
          onMonth(specialDate.slice(0, 7));
          setEdited(undefined);
        }}
        onCancel={() => setEdited(undefined)}
      />
    );
  }

  const drawRow = (date: SpecialDate) => {
    const title = `${date.specialDate} ${date.name}`;
    const isOwn = date.groupId === groupId;
    return (
      <View style={[styles.row, isOwn && styles.withButton]}>
        <View style={styles.texts}>
          <ListRow
            title={title}
            subtitle={describeSpecialDate(date)}
            accessibilityLabel={`特殊日期行 ${title}`}
            trailing={!isOwn && <Tag text="全局" tone="quiet" />}
            showChevron={false}
            onPress={isOwn ? () => setEdited(date) : undefined}
          />
        </View>
        {isOwn && <TextButton danger title="删除" onPress={() => askToDelete(date)} />}
      </View>
    );
  };

  return (
    <>
      <SelectField
        accessibilityLabel="特殊日期月份"
        value={month}
        style={styles.month}
        onPress={() => setIsPickingMonth(true)}
      />
      <QueryList
        query={dates}
        failure={{ otherwise: '获取特殊日期失败' }}
        keyOf={date => date.id ?? date.specialDate + date.name}
        renderItem={drawRow}
        empty={<Empty title="暂无特殊日期" />}
      />
      <SheetButtons>
        <Button
          type="secondary"
          title="取消"
          accessibilityLabel="取消特殊日期设置"
          onPress={onClose}
        />
        <Button title="新增特殊日期" onPress={() => setEdited(EMPTY_SPECIAL_DATE)} />
      </SheetButtons>
      {isPickingMonth && (
        <AttendanceDatePicker
          mode="month"
          value={month}
          onConfirm={onMonth}
          onClose={() => setIsPickingMonth(false)}
        />
      )}
    </>
  );
}

const createStyles = ({ spacing }: AppTheme) =>
  StyleSheet.create({
    month: { marginHorizontal: spacing.space4, marginVertical: spacing.space2 },
    row: { flexDirection: 'row', alignItems: 'center' },
    withButton: { paddingRight: spacing.space2 },
    texts: { flex: 1 },
  });
