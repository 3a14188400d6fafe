/** What a double tap on the orb offers: each asks the agent for that one operation. */
import type { IconName } from '../../ui/icons/Icon';
import { type AssistantSurface, capabilitiesForSurface } from '../catalogue';

export interface AssistantShortcut {
  operationCode: string;
  label: string;
  description: string;
  icon: IconName;
}

export function shortcutsForSurface(
  surface: AssistantSurface,
  hasActiveDocument = false,
): readonly AssistantShortcut[] {
  if (surface === 'chat') return CHAT_SHORTCUTS;
  if (surface === 'cloud_document')
    return hasActiveDocument ? CLOUD_DOCUMENT_SHORTCUTS : CLOUD_DOCUMENT_LIST_SHORTCUTS;
  return capabilitiesForSurface(surface)
    .slice(0, 4)
    .map(({ operationCode, name, description }) =>
      shortcut(operationCode, name, description, 'creation'),
    );
}

const shortcut = (operationCode: string, label: string, description: string, icon: IconName) => ({
  operationCode,
  label,
  description,
  icon,
});

const CHAT_SHORTCUTS = [
  shortcut('chat.summarize', '总结会话', '提炼重点、决定和待办', 'file-document-outline'),
  shortcut('chat.create_task', '生成任务', '从对话提取可执行任务', 'checkbox-marked-outline'),
  shortcut('chat.create_reminder', '创建提醒', '识别时间节点并提醒我', 'bell-outline'),
  shortcut(
    'chat.create_schedule',
    '创建日程',
    '提取时间与参与人，预填日程',
    'calendar-blank-outline',
  ),
  shortcut(
    'chat.generate_reply',
    '生成回复',
    '生成一条可直接发送的回复',
    'message-processing-outline',
  ),
];

const CLOUD_DOCUMENT_SHORTCUTS = [
  shortcut(
    'cloud_document.summarize',
    '总结文档',
    '提炼要点与待办，不改动文件',
    'file-document-outline',
  ),
  shortcut(
    'cloud_document.rewrite',
    '润色并写回',
    '润色当前正文并写回云端',
    'file-document-edit-outline',
  ),
  shortcut('cloud_document.translate', '翻译并写回', '翻译当前正文并写回云端', 'translate'),
  shortcut(
    'cloud_document.generate_outline',
    '生成大纲文档',
    '根据当前文档新建大纲',
    'cloud-outline',
  ),
];

const CLOUD_DOCUMENT_LIST_SHORTCUTS = [
  shortcut(
    'cloud_document.summarize',
    '总结云文档',
    '总结当前云文档列表或预览内容',
    'file-document-outline',
  ),
];
