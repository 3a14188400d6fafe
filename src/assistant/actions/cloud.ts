import type { CloudDocumentApi, CloudPlace } from '../../cloud/cloudDocumentApi';
import type { UmoDocument } from '../../cloud/document/umo';
import { emitCloudDocumentAiUpdate } from '../../cloud/editor/aiUpdates';
import { createBeside } from '../../cloud/editor/copies';
import { changeCloud } from '../../cloud/queries';
import { RefusedError } from '../../core/errors';
import { asFields, asList, type Fields } from '../../core/read';
import { taskApi } from '../../tasks/taskApi';
import type { AssistantExecutionContext, OpenDocument } from '../context/input';
import { plainTextToDocContent } from '../context/plainText';
import type { AssistantAction, AssistantActionResult } from './action';
import { changeTasks, copyContent, inTurn, type Operation, type Operations } from './effects';
import { needed, normalizeDateTime, stringParam, withUnreadableTimes } from './params';

const SAFETY_COPY = 'AI 修改前';

const writeBack: Operation = (action, context) =>
  changeCloud(api => applyCloudDocumentContent(api, action, context));

export const cloudOperations: Operations = {
  'cloud_document.summarize': action => copyContent(action, '已复制总结', 'summary'),
  'cloud_document.share_suggestion': action => copyContent(action, '已复制分享摘要', 'summary'),
  'cloud_document.rewrite': writeBack,
  'cloud_document.translate': writeBack,

  async 'cloud_document.generate_outline'({ params }, { contextData }) {
    const title = stringParam(params.title, '文档大纲');
    const tree = plainTextToDocContent(needed(stringParam(params.content), 'AI 未生成大纲内容'));
    const created = await createDocument(contextData, title, tree);
    const isBeside = created.cloudNodeSpaceId === contextData.spaceId;
    const summary = isBeside ? '已创建大纲文档' : '已在个人空间创建大纲文档';
    return { summary, detail: title, ...created };
  },

  async 'cloud_document.extract_actions'(action) {
    const tasks = asList(action.params.tasks)
      .map(asFields)
      .filter(({ title }) => stringParam(title));
    if (tasks.length === 0) return copyContent(action, '已复制待办');
    const titles = await inTurn(tasks, createTask);
    const times = tasks.map(({ dueAt }) => dueAt);
    return {
      summary: withUnreadableTimes(`已创建 ${titles.length} 个任务`, times),
      detail: titles.join('、'),
    };
  },

  async 'cloud_document.create_task_from_selection'({ params, title, description }) {
    const detail = await createTask({
      title: stringParam(params.title, title),
      description: stringParam(params.description, description),
      dueAt: params.dueAt,
    });
    return { summary: withUnreadableTimes('已创建任务', [params.dueAt]), detail };
  },

  async 'cloud_document.create_version'({ params }, context) {
    const { nodeId } = currentCloudDocument(context);
    const name = stringParam(params.versionName, 'AI 版本');
    await changeCloud(api => api.createVersion(nodeId, name));
    return { summary: '已创建文档版本', detail: name };
  },
};

/** Without a space, in the person's own. */
export const createDocument = (
  { spaceId, parentId = null }: Partial<CloudPlace>,
  title: string,
  tree: UmoDocument,
) =>
  changeCloud(async api => {
    const place = { spaceId: spaceId ?? (await api.ensurePersonalSpace()).id, parentId };
    const { id, ...node } = await createBeside(api, place, title);
    const { revision } = await api.getContent(id);
    await api.saveContent(id, {
      expectedRevision: revision,
      contentJson: JSON.stringify(tree),
      title,
    });
    return { cloudNodeId: id, cloudNodeSpaceId: node.spaceId, cloudNodeParentId: node.parentId };
  });

async function applyCloudDocumentContent(
  api: CloudDocumentApi,
  { params }: AssistantAction,
  context: AssistantExecutionContext,
): Promise<AssistantActionResult> {
  const document = currentCloudDocument(context);
  const { nodeId, hasRichContent } = document;
  if (document.truncated)
    throw new RefusedError('文档内容过长，暂不支持整篇改写，请先在桌面端处理');
  const tree = plainTextToDocContent(needed(stringParam(params.content), 'AI 未生成可写回的正文'));
  const title = stringParam(params.title, document.title, '云文档');

  const hasCopy = await keepSafetyCopy(api, document);
  const saved = await api.saveContent(nodeId, {
    // The one that the agent has read: what was written since is not overwritten.
    expectedRevision: document.revision,
    contentJson: JSON.stringify(tree),
    title,
  });
  const reread = await api.getContent(nodeId).catch(() => undefined);
  // Somebody else may have saved in between, and the editor must not take that for this text.
  const safeHtml = (reread?.revision === saved.revision && reread.safeHtml) || saved.safeHtml;
  emitCloudDocumentAiUpdate({
    nodeId,
    contentJson: tree,
    revision: saved.revision,
    title: saved.title || title,
    safeHtml,
  });

  const copyNote = hasCopy ? `，并已创建“${SAFETY_COPY}”版本` : '';
  const lossNote = hasRichContent ? '。原文档中的图片/表格等复杂结构可能已简化' : '';
  return { summary: '已更新云文档', detail: `${title} 已写回云端${copyNote}${lossNote}` };
}

/** Pictures and tables would be gone for good without it, so for them its failure ends the action. */
async function keepSafetyCopy(
  api: CloudDocumentApi,
  { nodeId, hasRichContent }: OpenDocument,
): Promise<boolean> {
  try {
    await api.createVersion(nodeId, SAFETY_COPY);
    return true;
  } catch (error) {
    if (hasRichContent) throw error;
    return false;
  }
}

function currentCloudDocument({ contextData }: AssistantExecutionContext): OpenDocument {
  const document = needed(contextData.document, '请先打开一篇云文档');
  if (!document.revision) throw new RefusedError('云文档信息不完整，请刷新后重试');
  return document;
}

/** Gives its title. */
async function createTask({ title, description, dueAt }: Fields): Promise<string> {
  const task = await changeTasks(() =>
    taskApi.create({
      title: stringParam(title),
      description: stringParam(description),
      dueAt: normalizeDateTime(dueAt),
      sourceType: 'manual',
    }),
  );
  return task.title;
}
