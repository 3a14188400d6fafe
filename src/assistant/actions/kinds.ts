/** An operation's kind gives its suggestions their colour and icon, the same in both themes. */
import type { IconName } from '../../ui/icons/Icon';

export const ACTION_KIND_LOOKS = {
  create_task: { color: '#007aff', icon: 'checkbox-marked-outline' },
  create_reminder: { color: '#ff9500', icon: 'bell-outline' },
  create_schedule: { color: '#34c759', icon: 'calendar-blank-outline' },
  save_to_cloud: { color: '#5856d6', icon: 'cloud-outline' },
  update_info: { color: '#32ade6', icon: 'pencil-outline' },
  summarize: { color: '#af52de', icon: 'file-document-outline' },
  generate_doc: { color: '#ff3b30', icon: 'file-document-edit-outline' },
  generate_reply: { color: '#007aff', icon: 'message-processing-outline' },
} satisfies Record<string, { color: string; icon: IconName }>;

export type AssistantActionKind = keyof typeof ACTION_KIND_LOOKS;

const ACTION_KIND_BY_OPERATION: Readonly<Record<string, AssistantActionKind>> = {
  'chat.create_task': 'create_task',
  'chat.create_reminder': 'create_reminder',
  'chat.create_schedule': 'create_schedule',
  'chat.save_to_cloud': 'save_to_cloud',
  'chat.generate_reply': 'generate_reply',
  'task.split_subtasks': 'create_task',
  'task.update_due_date': 'update_info',
  'task.create_reminder': 'create_reminder',
  'task.assign_owner': 'update_info',
  'contact.update_remark': 'update_info',
  'contact.update_tags': 'update_info',
  'contact.create_reminder': 'create_reminder',
  'cloud_document.rewrite': 'generate_doc',
  'cloud_document.translate': 'generate_doc',
  'cloud_document.extract_actions': 'create_task',
  'cloud_document.generate_outline': 'save_to_cloud',
  'cloud_document.create_task_from_selection': 'create_task',
  'cloud_document.create_version': 'save_to_cloud',
  'cloud_document.share_suggestion': 'generate_reply',
};

export const actionKindForOperation = (operationCode: string) =>
  ACTION_KIND_BY_OPERATION[operationCode] ?? 'summarize';
