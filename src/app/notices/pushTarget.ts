/** The screen that a tapped notification asks for. */
export function pushTarget(
  data: Record<string, unknown>,
): { name: string; params: Record<string, unknown> } | null {
  const { type, taskId, eventId, conversationId } = data;
  if (type === 'task' && taskId) {
    const id = Number(taskId);
    return Number.isInteger(id) && id > 0 ? { name: 'TaskDetail', params: { taskId: id } } : null;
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
