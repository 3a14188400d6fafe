/**
 * All that the desktop agent may propose, by the kind of page. A list goes out with each request as
 * it stands here, and the answer is held against the list that was sent.
 */

export type AssistantSurface = 'chat' | 'task' | 'contact' | 'cloud_document';

/** As much of JSON Schema as the operations need. */
interface Schema {
  type: 'string' | 'integer' | 'boolean' | 'array' | 'object';
  description?: string;
  enum?: readonly (string | number)[];
  minimum?: number;
  maximum?: number;
  items?: Schema;
  required?: readonly string[];
  properties?: Readonly<Record<string, Schema>>;
}

export interface AssistantCapability {
  operationCode: string;
  name: string;
  description: string;
  surface: AssistantSurface;
  inputSchema: Schema;
  riskLevel: 'low' | 'medium' | 'high';
  /** "idempotent" is not proposed twice; "confirm_each" never runs together with the others. */
  repeatPolicy: 'repeatable' | 'idempotent' | 'confirm_each';
  executorVersion: 1;
}

export const ASSISTANT_MAX_ACTIONS = 5;

type Policy = Pick<AssistantCapability, 'riskLevel' | 'repeatPolicy'>;
const HARMLESS: Policy = { riskLevel: 'low', repeatPolicy: 'repeatable' };
const ONCE: Policy = { riskLevel: 'medium', repeatPolicy: 'idempotent' };
const OVERWRITES: Policy = { riskLevel: 'medium', repeatPolicy: 'confirm_each' };
const RISKY: Policy = { riskLevel: 'high', repeatPolicy: 'confirm_each' };

const TEXT: Schema = { type: 'string' };
const TEXTS: Schema = { type: 'array', items: TEXT };
const text = (description: string): Schema => ({ ...TEXT, description });
const LOCAL_TIME = text('明确的本地日期时间，如 2026-08-28 18:00:00');

const takes = (needed: Record<string, Schema>, optional?: Record<string, Schema>): Schema => ({
  type: 'object',
  required: Object.keys(needed),
  properties: { ...needed, ...optional },
});
const CONTENT = takes({ content: TEXT });
const DOCUMENT = takes({ title: TEXT, content: TEXT });
const REMINDER = takes({ content: TEXT, remindAt: TEXT });
const TASK = takes({ title: TEXT }, { description: TEXT, dueAt: TEXT });

const operationsOn =
  (surface: AssistantSurface) =>
  (
    operation: string,
    name: string,
    description: string,
    inputSchema: Schema = { type: 'object' },
    policy = HARMLESS,
  ): AssistantCapability => ({
    operationCode: `${surface}.${operation}`,
    name,
    description,
    surface,
    inputSchema,
    ...policy,
    executorVersion: 1,
  });

const chat = operationsOn('chat');
export const CHAT_CAPABILITIES = [
  chat(
    'create_task',
    '创建任务',
    '从聊天内容提取任务标题、说明、优先级和截止时间',
    takes(
      { title: TEXT },
      {
        description: TEXT,
        priority: { type: 'integer', minimum: 0, maximum: 3 },
        dueAt: LOCAL_TIME,
        remindAt: text('明确的本地日期时间'),
      },
    ),
    ONCE,
  ),
  chat(
    'create_reminder',
    '创建提醒',
    '从聊天内容提取提醒事项和提醒时间',
    takes({
      content: text('当前用户需要关注或跟进的事项'),
      remindAt: text('明确的本地日期时间，如 2026-08-27 15:00:00'),
    }),
    ONCE,
  ),
  chat(
    'create_schedule',
    '创建日程',
    '从聊天内容提取日程标题、起止时间、地点与参与人，预填到日程编辑器由用户确认',
    takes(
      { title: TEXT },
      {
        description: TEXT,
        location: TEXT,
        startsAt: LOCAL_TIME,
        endsAt: text('明确的本地日期时间，必须晚于 startsAt'),
        allDay: { type: 'boolean' },
        eventType: { type: 'string', enum: ['schedule', 'meeting'] },
        attendeeUserIds: TEXTS,
        reminderMinutes: { type: 'integer', enum: [0, 5, 15, 30, 60] },
      },
    ),
    ONCE,
  ),
  chat('save_to_cloud', '保存到云文档', '把聊天总结或会议纪要整理为云文档', DOCUMENT, ONCE),
  chat('summarize', '总结会话', '生成当前聊天的重点、决定和待办总结', CONTENT),
  chat(
    'generate_reply',
    '生成可直接发送的回复',
    '站在当前用户角度，根据聊天上下文生成一条完整、无需二次编辑的回复文本',
    CONTENT,
  ),
];

const task = operationsOn('task');
export const TASK_CAPABILITIES = [
  task('summarize_progress', '总结任务进度', '总结当前任务的进展、阻塞与下一步'),
  task('risk_analysis', '分析任务风险', '识别当前任务的延期、依赖与资源风险'),
  task('extract_dependencies', '提取任务依赖', '从任务上下文提取前置依赖与协作方'),
  task('generate_status_update', '生成进度汇报', '生成一段可直接发送的任务进度汇报'),
  task(
    'split_subtasks',
    '拆分子任务',
    '把当前任务拆成可执行的子任务',
    takes({ subtasks: TEXTS }),
    ONCE,
  ),
  task('update_due_date', '修改截止时间', '更新当前任务的截止时间', takes({ dueAt: TEXT }), RISKY),
  task('create_reminder', '创建任务提醒', '为当前任务创建一条本地提醒', REMINDER, ONCE),
  task(
    'assign_owner',
    '修改任务负责人',
    '把当前任务转交给另一位成员',
    takes({ assigneeId: TEXT }),
    RISKY,
  ),
];

const contact = operationsOn('contact');
export const CONTACT_CAPABILITIES = [
  contact('summarize_interactions', '总结互动记录', '总结与该联系人的最近互动'),
  contact('suggest_follow_up', '建议后续联系', '给出下一步跟进建议'),
  contact('draft_message', '生成联系草稿', '生成一条可直接发送的消息草稿'),
  contact('find_shared_context', '查找共同上下文', '找出共同群聊、共同好友或共同话题'),
  contact('update_remark', '修改联系人备注', '更新该联系人的备注名', takes({ remark: TEXT }), ONCE),
  contact(
    'update_tags',
    '修改联系人星标',
    '设置或取消该联系人的星标',
    takes({ starMark: { type: 'integer', enum: [0, 1] } }),
    ONCE,
  ),
  contact('create_reminder', '创建联系提醒', '为该联系人创建一条本地提醒', REMINDER, ONCE),
];

const cloud = operationsOn('cloud_document');
export const CLOUD_DOCUMENT_CAPABILITIES = [
  cloud('summarize', '总结文档', '提炼当前文档的要点、结论和待办，不改动文件', CONTENT),
  cloud(
    'rewrite',
    '润色并写回',
    '保持原意与结构，改写当前文档正文并写回云端；执行前会创建版本',
    takes({ content: text('改写后的完整纯文本正文') }, { title: TEXT }),
    OVERWRITES,
  ),
  cloud(
    'translate',
    '翻译并写回',
    '把当前文档正文翻译后写回云端；执行前会创建版本',
    takes({ content: text('翻译后的完整纯文本正文') }, { title: TEXT }),
    OVERWRITES,
  ),
  cloud(
    'extract_actions',
    '提取待办',
    '从当前文档提取可执行的待办事项',
    takes({ content: TEXT }, { tasks: { type: 'array', items: TASK } }),
  ),
  cloud('generate_outline', '生成大纲文档', '根据当前文档内容新建一篇大纲云文档', DOCUMENT, ONCE),
  cloud(
    'create_task_from_selection',
    '从文档创建任务',
    '从当前文档中提取一项事项并创建任务',
    TASK,
    ONCE,
  ),
  cloud(
    'create_version',
    '创建文档版本',
    '为当前文档创建一个可回滚的版本',
    takes({}, { versionName: TEXT }),
    ONCE,
  ),
  cloud('share_suggestion', '生成分享建议', '生成一段适合分享给协作者的文档摘要', CONTENT),
];

export const CLOUD_DOCUMENT_LIST_CAPABILITIES = [
  cloud('summarize', '总结云文档', '总结当前云文档列表或空间中的内容', CONTENT),
];

const CAPABILITIES_BY_SURFACE: Record<AssistantSurface, readonly AssistantCapability[]> = {
  chat: CHAT_CAPABILITIES,
  task: TASK_CAPABILITIES,
  contact: CONTACT_CAPABILITIES,
  cloud_document: CLOUD_DOCUMENT_CAPABILITIES,
};

export const capabilitiesForSurface = (surface: AssistantSurface) =>
  CAPABILITIES_BY_SURFACE[surface];

export const cloudDocumentCapabilities = (hasDocument: boolean) =>
  hasDocument ? CLOUD_DOCUMENT_CAPABILITIES : CLOUD_DOCUMENT_LIST_CAPABILITIES;
