/** Which request saves the form, and the cards that follow a new event. */
import { ownUserId } from '../../auth/ownUser';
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
import type { RecurringScope, ScheduleEvent } from '../schedule';
import {
  useCreateSchedule,
  useUpdateInstance,
  useUpdateSchedule,
  useUpdateSeries,
} from '../scheduleQueries';
import { buildPayload, forWholeSeries, type ScheduleForm } from './scheduleForm';

type Params = ScreenProps<'ScheduleEdit'>;

export function useSave(params: Params) {
  const { instanceDate, sourceConversationId, sourceMessageIds } = params;
  const creation = useCreateSchedule();
  const ofAll = useUpdateSchedule();
  const ofOne = useUpdateInstance();
  const ofFollowing = useUpdateSeries();

  async function create(form: ScheduleForm, notifies: boolean): Promise<void> {
    const payload = { ...buildPayload(form), sourceConversationId, sourceMessageIds };
    const event = await creation.mutateAsync(payload);
    if (!notifies) return;
    // It outlives the screen.
    sendCards(event, form.attendeeIds, params).catch(error =>
      logWarn('[ScheduleEditScreen] 日程卡片扇出失败', error),
    );
  }

  function update(form: ScheduleForm, event: ScheduleEvent, scope: RecurringScope) {
    const { id, version } = event;
    if (scope === 'all' || !instanceDate) {
      const data = buildPayload(forWholeSeries(form, event, instanceDate));
      return ofAll.mutateAsync({ id, data: { ...data, version } });
    }
    const data = buildPayload(form);
    return scope === 'thisOnly'
      ? ofOne.mutateAsync({ id, instanceDate, data })
      : ofFollowing.mutateAsync({ id, data: { ...data, instanceDate, version } });
  }
  return { create, update };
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
