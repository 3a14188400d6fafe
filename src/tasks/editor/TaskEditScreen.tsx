import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { useOwnUsername } from '../../auth/ownUser';
import { useLeave } from '../../core/navigation/results';
import type { ScreenProps } from '../../core/navigation/routes';
import { useFilledForm } from '../../core/query/useFilledForm';
import { useMembersOf, useSelfAndFriends } from '../../people/person';
import { useFreshFriends } from '../../people/useFreshFriends';
import {
  Button,
  FormColumn,
  Input,
  Labelled,
  QueryFallback,
  SaveBar,
  Screen,
  SegmentedControl,
  Textarea,
  useAction,
} from '../../ui';
import { spacing } from '../../ui/theme/theme';
import { PRIORITY_LABELS, type Task, type TaskDraft, type TaskUser } from '../task';
import { useCreateTask, useTaskDetail, useUpdateTask } from '../taskQueries';
import { REMINDER_NEEDS_DUE_TIME, validateTaskForm } from '../taskText';
import { DuePresets, PeopleField, TimeField } from './fields';
import {
  creationOf,
  formOfDraft,
  formOfTask,
  type TaskForm,
  toggleMode,
  updateOf,
  valuesOf,
  withDueTime,
  wordsOf,
} from './taskForm';

const PRIORITIES = PRIORITY_LABELS.map((label, value) => ({ label, value }));

export function TaskEditScreen({ taskId, draft = {} }: ScreenProps<'TaskEdit'>) {
  const detail = useTaskDetail(taskId ?? null);
  useFreshFriends();
  return (
    <Screen safeArea={false}>
      {taskId && !detail.data ? (
        <QueryFallback query={detail} />
      ) : (
        <Editor key={taskId} task={detail.data} draft={draft} refetch={detail.refetch} />
      )}
    </Screen>
  );
}

interface EditorProps {
  task: Task | undefined;
  draft: TaskDraft;
  refetch(): Promise<{ data?: Task }>;
}

function Editor({ task, draft, refetch }: EditorProps) {
  const ownId = useOwnUsername();
  const people = useSelfAndFriends(ownId);
  const members = useMembersOf(draft.sourceConversationId);
  const { form, source, ...filled } = useFilledForm(task, copy =>
    copy
      ? formOfTask(copy)
      : formOfDraft(draft, { userId: ownId, name: '我' }, [...people, ...members]),
  );
  const [error, setError] = useState('');
  const change = (fields: Partial<TaskForm>) => {
    setError('');
    filled.change(fields);
  };

  const create = useCreateTask();
  const update = useUpdateTask();
  const leave = useLeave('TaskDetail');
  const isOwn = ({ userId }: TaskUser) => userId === ownId;
  const saving = useAction(
    () =>
      source
        ? filled.save(
            () => update.mutateAsync({ id: source.id, data: updateOf(form, source, ownId) }),
            refetch,
          )
        : create.mutateAsync(creationOf(form, draft, ownId)),
    {
      failure: '保存失败，请重试',
      onFailure: setError,
      // Whoever has handed on somebody else's task can't see it any more.
      onDone: () => leave(source !== undefined && !isOwn(source.creator) && !isOwn(form.assignee)),
    },
  );
  const submit = () => {
    const mistake = validateTaskForm(valuesOf(form));
    setError(mistake ?? '');
    if (!mistake) void saving.run();
  };

  const changeDueTime = (time: string) => change(withDueTime(form, time));
  return (
    <>
      <FormColumn style={styles.form}>
        <Words form={form} change={change} onSubmit={submit} />
        <PeopleField
          mode="single"
          value={[form.assignee]}
          candidates={people}
          onChange={([assignee = form.assignee]) => change({ assignee })}
        />
        {form.isSimple ? (
          <DuePresets value={form.dueAt} onChange={changeDueTime} />
        ) : (
          <>
            <TimeField label="截止时间" value={form.dueAt} onChange={changeDueTime} />
            <TimeField
              label="提醒时间"
              value={form.remindAt}
              refuse={form.dueAt ? undefined : () => setError(REMINDER_NEEDS_DUE_TIME)}
              onChange={remindAt => change({ remindAt })}
            />
            <PeopleField
              mode="multiple"
              value={form.followers}
              candidates={people.filter(({ userId }) => userId !== ownId)}
              onChange={followers => change({ followers })}
            />
            <Labelled label="优先级">
              <SegmentedControl
                value={form.priority}
                options={PRIORITIES}
                onChange={priority => change({ priority })}
              />
            </Labelled>
          </>
        )}
        {!source && (
          <Button
            type="secondary"
            title={form.isSimple ? '切换到完整填写' : '切换到简化填写'}
            onPress={() => change(toggleMode(form))}
          />
        )}
      </FormColumn>
      <SaveBar
        title={saving.isBusy ? '保存中…' : '保存'}
        accessibilityLabel="保存任务"
        error={error}
        overwritten={filled.overwritten(wordsOf)}
        isSaving={saving.isBusy}
        onSave={submit}
      />
    </>
  );
}

interface WordsProps {
  form: TaskForm;
  change(fields: Partial<TaskForm>): void;
  onSubmit(): void;
}

function Words({ form, change, onSubmit }: WordsProps) {
  if (form.isSimple) {
    return (
      <Textarea
        accessibilityLabel="任务内容"
        placeholder="准备做什么？换行可补充说明"
        value={form.content}
        onChangeText={content => change({ content })}
      />
    );
  }
  return (
    <>
      <Input
        label="任务标题"
        placeholder="请输入任务标题"
        value={form.title}
        onChangeText={title => change({ title })}
        onEnter={onSubmit}
      />
      <Textarea
        label="描述"
        accessibilityLabel="任务描述"
        value={form.description}
        onChangeText={description => change({ description })}
      />
    </>
  );
}

const styles = StyleSheet.create({ form: { gap: 0, padding: spacing.space4 } });
