/** Which request saves the form, and the cards that follow a new event. */
import { ownUserId } from '../../auth/ownUser';
import { RefusedError } from '../../core/errors';
import { extractPureUserId } from '../../core/ids';
import { logWarn } from '../../core/log';
import type { ScreenProps } from '../../core/navigation/routes';
import { showAlert } from '../../platform/dialogs/alert';
import {
  attendeeUserIdsToCardAttendees,
  notifyScheduleParticipants,
  scheduleCardFromEvent,
  scheduleCardRecipients,
} from '../cards/scheduleCards';
import type { RecurringScope, ScheduleEvent, SchedulePayload } from '../schedule';
import { scheduleApi } from '../scheduleApi';
import {
  useCreateSchedule,
  useUpdateInstance,
  useUpdateSchedule,
  useUpdateSeries,
} from '../scheduleQueries';
import { buildPayload, forWholeSeries, validateRule } from './payload';
import type { ScheduleForm } from './scheduleForm';

type Params = ScreenProps<'ScheduleEdit'>;

export function useSave(params: Params) {
  const { instanceDate, sourceConversationId, sourceMessageIds } = params;
  const creation = useCreateSchedule();
  const ofAll = useUpdateSchedule();
  const ofOne = useUpdateInstance();
  const ofFollowing = useUpdateSeries();

  async function create(form: ScheduleForm, notifies: boolean): Promise<void> {
    const payload = soundPayload(form);
    const source = { sourceConversationId, sourceMessageIds };
    const event = await creation.mutateAsync({ ...payload, ...source });
    if (!notifies) return;
    // It outlives the screen.
    sendCards(event, form.attendeeIds, params).catch(error =>
      logWarn('[ScheduleEditScreen] 日程卡片扇出失败', error),
    );
  }

  async function update(form: ScheduleForm, event: ScheduleEvent, scope: RecurringScope) {
    const { id, version } = event;
    if (scope === 'thisOnly' && instanceDate) {
      // The server asks for no version here: whoever has joined since would be left out.
      if ((await scheduleApi.get(id)).version !== version) {
        throw new RefusedError('日程已被修改，请查看最新内容后再试');
      }
      return ofOne.mutateAsync({ id, instanceDate, data: buildPayload(form) });
    }
    const data = soundPayload(form);
    return scope === 'thisAndFollowing' && instanceDate
      ? ofFollowing.mutateAsync({ id, data: { ...data, instanceDate, version } })
      : ofAll.mutateAsync({ id, data: { ...forWholeSeries(data, form), version } });
  }
  return { create, update };
}

function soundPayload(form: ScheduleForm): SchedulePayload {
  const payload = buildPayload(form);
  const mistake = validateRule(payload, form);
  if (mistake) throw new RefusedError(mistake);
  return payload;
}

async function sendCards(event: ScheduleEvent, chosenIds: readonly string[], params: Params) {
  const { sourceConversationId: sessionId, sourceConversationIsGroup: isGroup } = params;
  const attendees =
    event.attendees.length > 0 ? event.attendees : attendeeUserIdsToCardAttendees(chosenIds);
  // The partner has the card of the conversation.
  const partner = isGroup ? '' : extractPureUserId(sessionId);
  const failedCount = await notifyScheduleParticipants({
    card: scheduleCardFromEvent(event),
    kind: event.eventType,
    recipientIds: scheduleCardRecipients(attendees, [ownUserId(), event.organizerId, partner]),
    sessionId,
    isGroup,
  });
  if (failedCount > 0) showAlert('提示', `卡片有 ${failedCount} 处发送失败`);
}
