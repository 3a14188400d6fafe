import { useState } from 'react';
import { View } from 'react-native';
import type { ScreenProps } from '../../core/navigation/routes';
import { AppText, Button, confirm, FormColumn, GroupedScreen, QueryView, Textarea } from '../../ui';
import { useCardStyles } from '../CardList';
import type { AssistantApproval, AssistantTask, TaskDetail } from './assistantApi';
import { TaskHeading } from './TaskHeading';
import { Artifacts, Plan, Section, Timeline } from './TaskSections';
import { ACTIVE_TASK_STATUSES, canRetry, formatTime, parsePlan, parseQuestion } from './task';
import { type TaskActions, useTask } from './useTask';

export function AssistantTaskDetailScreen({ taskId }: ScreenProps<'AssistantTaskDetail'>) {
  const { query, actions } = useTask(taskId);
  const { list } = useCardStyles();
  return (
    <GroupedScreen safeArea={false}>
      <QueryView query={query} failure={{ otherwise: '请稍后重试' }}>
        {detail => (
          <FormColumn style={list}>
            <Summary task={detail.task} actions={actions} />
            <Approvals approvals={detail.approvals} actions={actions} />
            <Question detail={detail} actions={actions} />
            <Plan steps={parsePlan(detail.task.planJson)} />
            <Timeline events={detail.events} />
            <Artifacts artifacts={detail.artifacts} />
          </FormColumn>
        )}
      </QueryView>
    </GroupedScreen>
  );
}

function Summary({ task, actions }: { task: AssistantTask; actions: TaskActions }) {
  const { card } = useCardStyles();
  const { status, brief, deviceId, startedAt, resultSummary, errorCode } = task;

  async function askToCancel() {
    const answers = { cancelText: '再想想', confirmText: '取消任务', danger: true };
    if (await confirm('取消任务', '确定要取消这个任务吗？', answers)) await actions.cancel();
  }
  const button = (title: string) => ({
    title: actions.isBusy ? '处理中…' : title,
    disabled: actions.isBusy,
  });

  return (
    <View style={card}>
      <TaskHeading task={task} />
      {!!brief && (
        <AppText variant="subhead" tone="secondary">
          {brief}
        </AppText>
      )}
      <AppText variant="caption" tone="tertiary">
        {deviceId ? `设备：${deviceId}` : '等待分配设备'}
        {startedAt && ` · 开始：${formatTime(startedAt)}`}
      </AppText>
      {!!resultSummary && (
        <AppText variant="subhead" selectable>
          {resultSummary}
        </AppText>
      )}
      {!!errorCode && (
        <AppText variant="subhead" tone="danger" selectable>{`错误：${errorCode}`}</AppText>
      )}
      {ACTIVE_TASK_STATUSES.includes(status) && (
        <Button type="secondary" {...button('取消任务')} onPress={askToCancel} />
      )}
      {canRetry(status) && <Button {...button('重试')} onPress={() => actions.retry()} />}
    </View>
  );
}

function Approvals(props: { approvals: readonly AssistantApproval[]; actions: TaskActions }) {
  const { row, fill, card } = useCardStyles();
  const { isBusy, decide } = props.actions;
  const pending = props.approvals.filter(({ status }) => status === 'pending');
  if (pending.length === 0) return null;
  return (
    <Section title="需要授权">
      {pending.map(({ id, approvalId, toolName, reason }) => (
        <View key={id} style={{ gap: card.gap }}>
          <AppText variant="bodyMedium">{toolName || '操作'}</AppText>
          <AppText variant="subhead" tone="secondary">
            {reason || '这个操作需要你的授权'}
          </AppText>
          <View style={row}>
            <Button
              type="secondary"
              title="拒绝"
              disabled={isBusy}
              containerStyle={fill}
              onPress={() => decide(approvalId, 'reject')}
            />
            <Button
              title="允许一次"
              disabled={isBusy}
              containerStyle={fill}
              onPress={() => decide(approvalId, 'allow_once')}
            />
          </View>
        </View>
      ))}
    </Section>
  );
}

/** Stays mounted without a question, so that no reload takes what has been typed. */
function Question({ detail, actions }: { detail: TaskDetail; actions: TaskActions }) {
  const [typed, setTyped] = useState('');
  const question = parseQuestion(detail);
  if (!question) return null;
  const send = async () => {
    if (await actions.answer(question.id, typed.trim())) setTyped('');
  };
  return (
    <Section title="需要你回答">
      <AppText variant="callout">{question.text}</AppText>
      <Textarea
        placeholder="输入你的回答"
        accessibilityLabel="你的回答"
        value={typed}
        onChangeText={setTyped}
        containerStyle={{ marginBottom: 0 }}
      />
      <Button
        title={actions.isBusy ? '发送中…' : '发送回答'}
        disabled={actions.isBusy || typed.trim() === ''}
        onPress={send}
      />
    </Section>
  );
}
