import { type ComponentProps, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useLeave } from '../../core/navigation/results';
import type { ScreenProps } from '../../core/navigation/routes';
import { useFilledForm } from '../../core/query/useFilledForm';
import { LONGEST_DESCRIPTION } from '../../core/textLimits';
import {
  BackButton,
  ChipRow,
  FormColumn,
  Input,
  Labelled,
  SaveBar,
  Screen,
  ScreenHeader,
  SwitchRow,
  Textarea,
  useAction,
} from '../../ui';
import { spacing } from '../../ui/theme/theme';
import { EventFallback } from '../EventFallback';
import { RecurringActionSheet } from '../RecurringActionSheet';
import {
  EVENT_WORDS,
  type RecurringScope,
  type ScheduleDraft,
  type ScheduleEvent,
} from '../schedule';
import { useScheduleDetail } from '../scheduleQueries';
import { AttendeeField, SpanFields } from './fields';
import { buildPayload, hasOtherDate, validate } from './payload';
import { RecurrenceRulePicker } from './RecurrenceRulePicker';
import {
  formOfDraft,
  formOfEvent,
  placeLabel,
  type ScheduleForm,
  withAllDay,
  withRepetition,
  withRule,
  withTime,
  wordsOf,
} from './scheduleForm';
import { useSave } from './useSave';

type Params = ScreenProps<'ScheduleEdit'>;

const NEW_TITLES = { schedule: '新建日程', meeting: '预定会议' };
const REMINDERS = [
  { value: undefined, label: '不提醒' },
  { value: 0, label: '准时' },
  { value: 5, label: '5分钟前' },
  { value: 15, label: '15分钟前' },
  { value: 30, label: '30分钟前' },
  { value: 60, label: '1小时前' },
];

export function ScheduleEditScreen(params: Params) {
  const { eventId } = params;
  const query = useScheduleDetail(eventId ?? null);
  const kind = query.data?.eventType ?? draftOf(params).eventType ?? 'schedule';
  return (
    <Screen safeArea={false}>
      <ScreenHeader
        title={eventId ? `编辑${EVENT_WORDS[kind]}` : NEW_TITLES[kind]}
        left={<BackButton />}
      />
      {eventId && !query.data ? (
        <EventFallback query={query} />
      ) : (
        <Editor key={eventId} event={query.data} params={params} refetch={query.refetch} />
      )}
    </Screen>
  );
}

interface EditorProps {
  event: ScheduleEvent | undefined;
  params: Params;
  refetch(): Promise<{ data?: ScheduleEvent }>;
}

function Editor({ event, params, refetch }: EditorProps) {
  const [openedAt] = useState(Date.now);
  const { form, source, ...filled } = useFilledForm(event, copy =>
    copy ? formOfEvent(copy, params.instanceDate) : formOfDraft(draftOf(params), openedAt),
  );
  const [notifies, setNotifies] = useState(params.sourceConversationId !== undefined);
  const [isAskingScope, setIsAskingScope] = useState(false);
  const [error, setError] = useState('');
  const change = (fields: Partial<ScheduleForm>) => {
    setError('');
    filled.change(fields);
  };

  const leave = useLeave('ScheduleDetail');
  const { create, update } = useSave(params);
  const saving = useAction(
    (scope: RecurringScope) =>
      source ? filled.save(() => update(form, source, scope), refetch) : create(form, notifies),
    {
      failure: '保存失败，请重试',
      onFailure: setError,
      // The occurrence may be another event now, or on another day: its detail would go on showing
      // it as it was.
      onDone: (_, scope) => leave(scope !== 'all' || hasOtherDate(form, params.instanceDate)),
    },
  );
  const submit = () => {
    const mistake = validate(buildPayload(form));
    setError(mistake ?? '');
    if (mistake) return;
    if (source?.isRecurring && params.instanceDate) setIsAskingScope(true);
    else void saving.run('all');
  };

  return (
    <>
      <FormColumn style={styles.form}>
        <Input
          label="标题"
          placeholder="请输入标题"
          value={form.title}
          onChangeText={title => change({ title })}
          onEnter={submit}
        />
        <SpanFields
          span={form}
          allDay={form.allDay}
          onChange={(field, value) => change(withTime(form, field, value))}
        />
        <Switch
          label="全天"
          value={form.allDay}
          onValueChange={allDay => change(withAllDay(form, allDay))}
        />
        <Input
          label={placeLabel(form)}
          accessibilityLabel="地点"
          value={form.location}
          onChangeText={location => change({ location })}
          onEnter={submit}
        />
        <Textarea
          label="描述"
          maxLength={LONGEST_DESCRIPTION}
          value={form.description}
          onChangeText={description => change({ description })}
        />
        <AttendeeField
          ids={form.attendeeIds}
          invited={source?.attendees ?? []}
          conversationId={params.sourceConversationId}
          onChange={attendeeIds => change({ attendeeIds })}
        />
        {!source && form.attendeeIds.length > 0 && (
          <Switch label="通知参与人" value={notifies} onValueChange={setNotifies} />
        )}
        <Labelled label="提醒">
          <ChipRow
            value={form.reminderMinutes}
            options={REMINDERS}
            onChange={reminderMinutes => change({ reminderMinutes })}
          />
        </Labelled>
        {!source?.isException && (
          <Switch
            label="设置重复规则"
            value={form.repeats}
            onValueChange={repeats => change(withRepetition(form, repeats))}
          />
        )}
        {form.repeats && (
          <RecurrenceRulePicker
            value={form.rule}
            startDate={form.startDate}
            onChange={rule => change(withRule(rule))}
          />
        )}
      </FormColumn>
      <SaveBar
        title={saving.isBusy ? '保存中' : '保存'}
        error={error}
        overwritten={filled.overwritten(wordsOf)}
        isSaving={saving.isBusy}
        onSave={submit}
      />
      <RecurringActionSheet
        visible={isAskingScope}
        actionType="edit"
        onConfirm={scope => {
          setIsAskingScope(false);
          void saving.run(scope);
        }}
        onCancel={() => setIsAskingScope(false)}
      />
    </>
  );
}

/** What the opener names beside the draft holds over it. */
const draftOf = ({ draft, eventType, initialParticipants }: Params): ScheduleDraft => ({
  ...draft,
  eventType: eventType ?? draft?.eventType,
  attendeeUserIds: initialParticipants ?? draft?.attendeeUserIds,
});

/** In line with the labels of the form. */
const Switch = (props: ComponentProps<typeof SwitchRow>) => (
  <View style={styles.switch}>
    <SwitchRow {...props} />
  </View>
);

const styles = StyleSheet.create({
  form: { gap: 0, padding: spacing.space4 },
  switch: {
    marginHorizontal: -spacing.space4,
    marginTop: -spacing.space2,
    marginBottom: spacing.space2,
  },
});
