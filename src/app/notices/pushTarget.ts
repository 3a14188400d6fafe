/** The screen that a tapped notification asks for. */
export function pushTarget(
  data: Record<string, unknown>,
): { name: string; params: Record<string, unknown> } | null {
  const { type, taskId, eventId, conversationId } = data;
  if (type === 'task' && taskId) {
    const id = Number(taskId);
    if (!Number.isInteger(id) || id <= 0) return null;
    // A longer one is more than a number holds.
    return { name: 'TaskDetail', params: { taskId: Number.isSafeInteger(id) ? id : taskId } };
  }
  if (type === 'schedule' && eventId) {
    return { name: 'ScheduleDetail', params: { eventId: String(eventId) } };
  }
  if (!conversationId) return null;
  return {
    name: 'ChatRoom',
    params: {
      sessionId: String(conversationId),
      name: String(data.senderName || data.name || ''),
      isGroup: data.isGroup === true || data.isGroup === 'true',
    },
  };
}
